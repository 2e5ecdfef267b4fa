/*
 * Builds the starting realm, pack or level for a container; the overload is picked by the
 * container's type, and its contents aren't looked at.
 */
#include "admin/managers/KingdomContainers.h"

#include "core/SharedRandom.h"
#include "level/LevelFactory.h"

namespace warren {

Realm NewItemFor(const Kingdom&) {
    Realm realm;
    realm.name = "New realm";
    return realm;
}
LevelPack NewItemFor(const Realm&) {
    LevelPack pack;
    pack.name = "New pack";
    return pack;
}
Level NewItemFor(const LevelPack&) {
    Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    level.isKingdom = true;
    return level;
}

} // namespace warren
