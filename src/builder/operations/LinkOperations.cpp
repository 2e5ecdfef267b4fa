#include "builder/operations/LinkOperations.h"

#include "builder/EditedLevel.h"

#include <algorithm>

namespace warren {

void SetLinkedObjectIdsOperation::Change(EditedLevel& level, const TileObjectPtr& object) {
    level.definition.SetLinkedObjectIds(object, _toIds);
    if (object->IsObstacleType(ObstacleType::Hole))
        level.definition.UpdateLinkedHoleIdPairs();
}

void LinkHolesOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    const TileObjectPtr first = definition.TileObjectWithId(_firstId, false);
    const TileObjectPtr second = definition.TileObjectWithId(_secondId, false);
    if (!first || !second || first == second)
        return;
    LinkHelper::Unlink(level, _firstId);
    LinkHelper::Unlink(level, _secondId);
    definition.SetLinkedObjectIds(first, {_secondId});
    definition.SetLinkedObjectIds(second, {_firstId});
    definition.UpdateLinkedHoleIdPairs();
}

void LinkHelper::Unlink(EditedLevel& level, std::string_view objectId) {
    while (const TileObjectPtr linked = level.definition.GetLinkedSwitch(objectId)) {
        std::vector<std::string> ids = linked->linkedObjectIds;
        std::erase(ids, objectId);
        level.definition.SetLinkedObjectIds(linked, std::move(ids));
    }
}

void LinkHelper::RestoreSwitchLinks(EditedLevel& level,
                                    const OrderedMap<std::vector<std::string>>& linkedObjectIdsBySwitchId) {
    for (const auto& [switchId, formerIds] : linkedObjectIdsBySwitchId) {
        const TileObjectPtr linked = level.definition.TileObjectWithId(switchId, false);
        if (!linked)
            continue;
        std::vector<std::string> ids = formerIds;
        std::erase_if(ids, [&level](const std::string& id) { return !level.definition.TileObjectWithId(id, false); });
        level.definition.SetLinkedObjectIds(linked, std::move(ids));
    }
}

} // namespace warren
