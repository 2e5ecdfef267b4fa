#pragma once

#include "backend/records/Kingdom.h"
#include "engine/OrderedMap.h"
#include "server/Database.h"

#include <string_view>

namespace warren {

// Where the game's own levels stand, and in which order they are played.
struct Campaign {
    KingdomIndex kingdom;
    OrderedMap<RealmIndex> realmById;
    OrderedMap<LevelPackIndex> levelPackById;

    explicit Campaign(Database& data);

    // Null for a level of no pack: a lobby, or somebody else's.
    const LevelPackIndex* PackOf(std::string_view levelId) const;

    // Of the first pack; empty when there is none.
    std::string FirstLevel() const;
};

} // namespace warren
