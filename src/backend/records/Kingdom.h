#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"

#include <cstdint>
#include <string>
#include <vector>

// Where the game's own levels stand: a kingdom of realms, a realm of level packs, a pack of levels. All refer to each
// other by id, in the order in which they are played.
namespace warren {

// There is one.
inline constexpr auto KingdomId = "warren";

// The realm whose lobby leads to other people's levels. It is no part of the campaign.
inline constexpr auto CommunityRealmId = "community";

struct KingdomIndex {
    std::string id;
    std::string name;
    int32_t goldCount = 0;
    std::vector<std::string> realms; // with that of the community
    std::string level;               // the lobby
};

struct RealmIndex {
    std::string id;
    std::string name;
    int32_t goldCount = 0;
    std::vector<std::string> levels;
    std::vector<std::string> levelPacks;
    std::string level; // the lobby
};

struct LevelPackIndex {
    std::string id;
    std::string name;
    std::vector<std::string> levels;
};

struct LevelNameIndex {
    std::string id;
    std::string name;
};

// Of a player's published levels.
struct BuilderLevelIndex : LevelNameIndex {
    std::string sharingToken;
    std::string publishedAt; // ISO 8601
};

// The same with everything that is in it, as administrators edit it.
struct LevelPack {
    std::string id;
    std::string name;
    std::string publishedAt; // ISO 8601; empty until it is published
    std::vector<Level> levels;

    bool IsPublished() const { return !publishedAt.empty(); }
    const std::vector<Level>& ContainedItems() const { return levels; }
};

struct Realm {
    std::string id;
    std::string name;
    std::string publishedAt; // ISO 8601; empty until it is published
    std::vector<LevelPack> levelPacks;
    std::string level; // the lobby

    bool IsPublished() const { return !publishedAt.empty(); }
    const std::vector<LevelPack>& ContainedItems() const { return levelPacks; }
};

// How the kingdom that administrators prepare compares with that of the players: ids of realms, packs and levels.
struct PlayersKingdom {
    std::vector<std::string> played;  // they have it
    std::vector<std::string> gated;   // and a gate of their lobbies leads there
    std::vector<std::string> changed; // since it was published, or what lies directly in it was; also the kingdom
};

struct Kingdom {
    std::string id = KingdomId;
    std::string name;
    std::string publishedAt; // ISO 8601; empty until it is published
    std::vector<Realm> realms;
    std::string level; // the lobby
    PlayersKingdom players;

    bool IsPublished() const { return !publishedAt.empty(); }
    const std::vector<Realm>& ContainedItems() const { return realms; }
};

template<> Record<KingdomIndex> Describe();
template<> Record<RealmIndex> Describe();
template<> Record<LevelPackIndex> Describe();
template<> Record<LevelNameIndex> Describe();
template<> Record<BuilderLevelIndex> Describe();
template<> Record<LevelPack> Describe();
template<> Record<Realm> Describe();
template<> Record<PlayersKingdom> Describe();
template<> Record<Kingdom> Describe();

} // namespace warren
