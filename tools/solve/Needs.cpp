/*
 * Finds out what each machine contributes by solving the level again without it. SolveWithoutEach
 * picks the machines and gathers what must go together, Without builds the reduced level, and each
 * solution goes to the callback before the next search starts.
 */
#include "Needs.h"

#include "level/LevelDefinition.h"

#include <array>
#include <set>

namespace warren {

namespace {

// Every item but gold counts, and every obstacle outside the list. Other types of objects, such as
// ground, don't.
bool IsMachine(const TileObject& object) {
    constexpr std::array NoMachines = {ObstacleType::Tree, ObstacleType::WallMetal, ObstacleType::WallWood,
                                       ObstacleType::WallBrick, ObstacleType::PortalGround};
    if (object.type == TileObjectType::Item)
        return object.name != "gold";
    return object.type == TileObjectType::Obstacle &&
           std::ranges::none_of(NoMachines, [&object](ObstacleType type) { return object.IsObstacleType(type); });
}

std::shared_ptr<Level> Without(const Level& level, const std::set<std::string>& ids) {
    const std::shared_ptr<LevelDefinition> definition = std::move(*level.LoadLevelDefinition());
    // Links to the removed objects are cut first, so that no remaining object names an id that is
    // gone.
    for (const auto& [object, container] : definition->TileObjects(false)) {
        std::vector<std::string> links = object->linkedObjectIds;
        if (std::erase_if(links, [&ids](const std::string& id) { return ids.contains(id); }) > 0)
            definition->SetLinkedObjectIds(object, std::move(links));
    }
    // Each id must exist in the level, because the result is used without a check.
    for (const std::string& id : ids)
        definition->Remove(*definition->TileObjectWithId(id, false));
    // What is derived from the objects is renewed after the last removal and before the level is
    // stored.
    definition->UpdateLinkedHoleIdPairs();
    definition->PopulateReferenceData();
    definition->UpdateCachedData();
    auto changed = std::make_shared<Level>();
    changed->StoreLevelDefinition(*definition);
    return changed;
}

} // namespace

void SolveWithoutEach(const Level& level, const SearchLimits& limits,
                      const std::function<void(const std::string&, const Solution&)>& onSolved) {
    const std::shared_ptr<LevelDefinition> definition = std::move(*level.LoadLevelDefinition());
    std::set<std::string> done;
    for (const auto& [object, container] : definition->TileObjects(false)) {
        // The second end of a burrow is already done when the loop reaches it, so a pair is solved
        // once.
        if (!IsMachine(*object) || done.contains(object->id))
            continue;
        std::set<std::string> missing = {object->id};
        // For hole A linked to hole B, the set grows from A to A and B, and then by the ground
        // under each.
        if (object->IsObstacleType(ObstacleType::Hole)) {
            missing.insert(object->linkedObjectIds.begin(), object->linkedObjectIds.end());
            for (const TileObjectPtr& hole :
                 definition->TileObjectsWithIds(std::vector(missing.begin(), missing.end())))
                missing.insert(definition->TileAtCoordinate(hole->startCoordinate)->GroundObject()->id);
        }
        done.insert(missing.begin(), missing.end());
        // This is a full search for each machine, with the same limits every time, so the results
        // can be compared.
        onSolved(object->name + ' ' + object->id, Search(Without(level, missing), limits));
    }
}

} // namespace warren
