#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"

#include <cstdint>
#include <string>
#include <vector>

// The structure of the kingdom, which contains all levels that weren't built by players: it has realms, realms have
// level packs, and packs have levels. Each lists the ids of its parts in the order in which they are played.
namespace warren {

// The id of the only kingdom.
inline constexpr auto KingdomId = "warren";

// The realm whose lobby leads to levels by other players. It isn't part of the campaign.
inline constexpr auto CommunityRealmId = "community";

struct KingdomIndex {
    std::string id;
    std::string name;
    int32_t goldCount = 0;
    std::vector<std::string> realms; // ids, including that of the community realm
    std::string level;               // id of the lobby
};

struct RealmIndex {
    std::string id;
    std::string name;
    int32_t goldCount = 0;
    std::vector<std::string> levels;
    std::vector<std::string> levelPacks;
    std::string level; // id of the lobby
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

// A published level of a player.
struct BuilderLevelIndex : LevelNameIndex {
    std::string sharingToken;
    std::string publishedAt; // ISO 8601
};

// A level pack with its full contents, for administrators. Players get a LevelPackIndex.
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
    std::string level; // id of the lobby

    bool IsPublished() const { return !publishedAt.empty(); }
    const std::vector<LevelPack>& ContainedItems() const { return levelPacks; }
};

// Compares the administrators' version of the kingdom with the published one. The lists contain ids of realms, packs
// and levels.
struct PlayersKingdom {
    std::vector<std::string> played;  // what players can play: the published realms, packs and levels
    std::vector<std::string> gated;   // the realms and packs to which a gate in a published lobby leads
    std::vector<std::string> changed; // what has unpublished changes, in itself, in its lobby or in one of its levels
};

struct Kingdom {
    std::string id = KingdomId;
    std::string name;
    std::string publishedAt; // ISO 8601; empty until it is published
    std::vector<Realm> realms;
    std::string level; // id of the lobby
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
