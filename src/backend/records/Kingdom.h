#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <vector>

// Where the game's own levels stand: a kingdom of realms, a realm of level packs, a pack of levels. All refer to each
// other by id, in the order in which they are played.
namespace warren {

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

template<> Record<KingdomIndex> Describe();
template<> Record<RealmIndex> Describe();
template<> Record<LevelPackIndex> Describe();
template<> Record<LevelNameIndex> Describe();

} // namespace warren
