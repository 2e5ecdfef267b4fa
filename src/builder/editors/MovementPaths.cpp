/*
 * Turns the movement vectors stored in the level definition into paths to draw, each from the
 * middle of an object's start cell or from a given point, and finds the objects that move as one
 * group.
 */
#include "builder/editors/MovementPaths.h"

#include "level/LevelDefinition.h"

namespace warren::MovementPaths {

std::optional<BuilderMarks::Path> Of(const LevelDefinition& definition, const TileObject& object) {
    return From(object.startCoordinate.ToVector2() + Vector2{0.5f, 0.5f}, definition, object);
}

std::optional<BuilderMarks::Path> From(Vector2 center, const LevelDefinition& definition, const TileObject& object) {
    if (!definition.HasPositionalMovement(object))
        return {};
    // The vector counts cells, so (3, 0) from the middle (2.5, 3.5) leads to (5.5, 3.5).
    const Vector2 way = definition.GetPositionalMovement(object)->vector.ToVector2();
    return BuilderMarks::Path{.from = center, .to = center + way};
}

std::vector<BuilderMarks::Path> All(const LevelDefinition& definition) {
    std::vector<BuilderMarks::Path> paths;
    for (const auto& [object, container] : definition.TileObjects(false)) {
        // Empty for objects that don't move, which are left out.
        if (const auto path = Of(definition, *object))
            paths.push_back(*path);
    }
    return paths;
}

std::vector<TileObjectPtr> MovedTogether(const LevelDefinition& definition, const TileObjectPtr& object) {
    const LinkedGroundGroup* group = definition.GetLinkedGroundGroup(object->id);
    return group ? definition.TileObjectsWithIds(group->groundObjectIds) : std::vector{object};
}

} // namespace warren::MovementPaths
