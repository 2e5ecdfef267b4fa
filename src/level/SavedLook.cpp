/*
 * Clears the sand coordinates and the tileset info of the visited objects, in the given level
 * itself.
 */
#include "level/SavedLook.h"

#include "level/LevelDefinition.h"

namespace warren {

void ForgetSavedLook(LevelDefinition& definition) {
    definition.sandSpriteNameCoordinates.clear();
    for (const auto& [object, container] : definition.TileObjects(false))
        object->tilesetInfo.reset();
}

} // namespace warren
