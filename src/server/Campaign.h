#pragma once

#include "backend/records/Kingdom.h"
#include "engine/OrderedMap.h"
#include "server/Database.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Where the game's own levels stand, and in which order they are played.
struct Campaign {
    KingdomIndex kingdom;
    OrderedMap<RealmIndex> realmById;
    OrderedMap<LevelPackIndex> levelPackById;

    explicit Campaign(Database& data);

    // Null for a level that players can't come to: a lobby, somebody else's, or one of a realm that was withdrawn.
    const LevelPackIndex* PackOf(std::string_view levelId) const;

    // In one of the kingdom's realms.
    bool IsInRealm(std::string_view levelId, std::string_view realmId) const;

    // Whether players can come to it.
    bool HasPack(std::string_view id) const;

    // Null for one that players can't come to: it was withdrawn, or has gone from the kingdom.
    const RealmIndex* OpenRealm(std::string_view id) const;

    // Of the first pack; empty when there is none.
    std::string FirstLevel() const;

    // Behind it there is no way on.
    static void PutCommunityLast(std::vector<std::string>& realmIds);
};

} // namespace warren
