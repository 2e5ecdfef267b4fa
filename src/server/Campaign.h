#pragma once

#include "backend/records/Kingdom.h"
#include "engine/OrderedMap.h"
#include "server/Database.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The published kingdom: its realms, level packs and levels, in the order in which they are played.
struct Campaign {
    KingdomIndex kingdom;
    OrderedMap<RealmIndex> realmById;
    OrderedMap<LevelPackIndex> levelPackById;

    explicit Campaign(Database& data);

    // Null if players can't reach the level: a lobby, a player's level, or a level in a withdrawn realm.
    const LevelPackIndex* PackOf(std::string_view levelId) const;

    // Whether the level is in this realm, which must exist.
    bool IsInRealm(std::string_view levelId, std::string_view realmId) const;

    // Whether players can reach the level pack.
    bool HasPack(std::string_view id) const;

    // Null if players can't reach the realm, because it was withdrawn or isn't part of the kingdom any more.
    const RealmIndex* OpenRealm(std::string_view id) const;

    // The first level of the first realm that has any. Empty if there is none.
    std::string FirstLevel() const;

    // Moves the community realm to the end, because no path leads on from there.
    static void PutCommunityLast(std::vector<std::string>& realmIds);
};

} // namespace warren
