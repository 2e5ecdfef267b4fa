/*
 * Prepares the level for saving: unknown objects and objects without their ground are erased as
 * one undo step, the rest is checked, and only a level without errors gets its reference and
 * cached data updated before it is stored. The removals run through Do, so the entity counts that
 * FindError reads already reflect them.
 */
#include "builder/BuilderManager.h"
#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/PlaceOperation.h"
#include "level/LocalBuilderItemManager.h"

namespace warren {

namespace {

std::string DisplayName(std::string_view entityName) {
    const auto item = LocalBuilderItemManager::GetBuilderItem(entityName);
    return item ? item->displayName : std::string(entityName);
}

bool HasLostItsGround(const EditedLevel& level, const TileObject& object) {
    // The object must be part of the level, so that its start cell has a tile.
    const auto& tile = level.definition.TileAtCoordinate(object.startCoordinate);
    return EntityPlacer::IsGrounded(level, object.name) && !tile->GroundObject() &&
           !EntityPlacer::FloatsInTheme(level, object.name);
}

// No entity stands for it.
bool IsUnknown(const TileObject& object) {
    return object.type == TileObjectType::None;
}

} // namespace

std::optional<BuilderValidationError> BuilderManager::FinalizeLevelDefinition() {
    GroupedBuilderOperation::Operations removals;
    // Collects first and erases afterwards, so that the level doesn't change while the loop runs
    // over its objects.
    for (const auto& [object, container] : Definition().TileObjects(false)) {
        if (IsUnknown(*object) || HasLostItsGround(_edited, *object))
            removals.push_back(std::make_unique<EraseOperation>(*object));
    }
    Do(std::make_unique<GroupedBuilderOperation>(std::move(removals)));

    if (auto error = FindError())
        return error;
    Definition().PopulateReferenceData();
    Definition().UpdateCachedData();
    _context.level->StoreLevelDefinition(Definition());
    return {};
}

std::optional<BuilderValidationError> BuilderManager::FindError() const {
    for (const auto& [object, container] : _edited.definition.TileObjects(false)) {
        if (KindRules::MissesLink(_edited, *object))
            return BuilderValidationError{"MUST_BE_LINKED", DisplayName(object->name), object->id};
    }
    for (const std::string& name : _edited.requiredEntityNames) {
        // The count includes contained objects, so a required object inside another one is enough.
        if (EntityCount(name) == 0)
            return BuilderValidationError{"Errors/OBJECT_MISSING", DisplayName(name), ""};
    }
    return {};
}

} // namespace warren
