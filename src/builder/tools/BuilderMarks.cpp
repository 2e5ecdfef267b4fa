/*
 * Turns the links and paths of a level into lines between the centers of cells. AddLinksOf()
 * appends to the marks, while FindPaths() returns a list that the caller has to add.
 */
#include "builder/tools/BuilderMarks.h"

#include "level/LevelDefinition.h"
#include "simulation/ILevelEntityTracker.h"

namespace warren {

void BuilderMarks::AddLinksOf(const LevelDefinition& definition, const TileObject& object) {
    for (const std::string& id : definition.LinkedTileObjectIds(object)) {
        // An id without an object in the level gets no line.
        if (const TileObjectPtr linked = definition.TileObjectWithId(id, false))
            links.push_back({LevelGrid::CenterForCoordinate(object.startCoordinate),
                             LevelGrid::CenterForCoordinate(linked->startCoordinate)});
    }
}

std::vector<BuilderMarks::Path> FindPaths(const LevelDefinition& definition) {
    std::vector<BuilderMarks::Path> paths;
    for (const auto& [object, container] : definition.TileObjects(false)) {
        const PositionalMovement* movement = definition.GetPositionalMovement(*object);
        if (!movement || !movement->IsValid())
            continue;
        const Coordinate start = object->startCoordinate;
        // The last field stays false, so these paths aren't highlighted, unlike the path of an
        // object in hand.
        paths.push_back({LevelGrid::CenterForCoordinate(start),
                         LevelGrid::CenterForCoordinate(movement->EndCoordinate(start)), movement->Speed()});
    }
    return paths;
}

} // namespace warren
