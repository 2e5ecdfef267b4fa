/*
 * Decides whether two cells are connected by running a path search over the tiles of a level
 * definition. The search asks OpenCells whether it may enter a cell, and OpenCells asks IsClosedBy
 * about the objects on that tile. IsClosedBy reads the components of an object's template, so the
 * objects don't have to exist as entities yet.
 */
#include "simulation/OpenWays.h"

#include "core/Pathfinder.h"
#include "level/LevelDefinition.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>
#include <vector>

namespace warren::OpenWays {

namespace {

class OpenCells final : public IPathfinderDelegate {
public:
    OpenCells(const LevelDefinition& level, const EntityPool& templates) : _level(level), _templates(templates) {}

    bool CanWalkToCoordinate(const Pathfinder&, Coordinate cell) override {
        const std::shared_ptr<Tile>& tile = _level.TileAtCoordinate(cell);
        return tile && tile->HasSolidGround() &&
               std::ranges::none_of(tile->objects,
                                    [this](const TileObjectPtr& object) { return IsClosedBy(*object, _templates); });
    }
    int32_t CostForCoordinate(const Pathfinder&, Coordinate) override { return 1; }

private:
    const LevelDefinition& _level;
    const EntityPool& _templates;
};

} // namespace

bool IsClosedBy(const TileObject& object, const EntityPool& templates) {
    // These are open whatever components their templates have, so this test has to come before the
    // lookups.
    if (object.IsItem() || object.IsGroundType(GroundType::Solid) || object.IsObstacleType(ObstacleType::GroundIce))
        return false;
    const auto* collision = templates.GetDefaultEntityComponent<CollisionComponent>(object.name);
    // An object on the top layer doesn't count as standing on the ground, but it still closes the
    // cell if its collision is solid.
    const bool stands =
        object.layer != TileLayer::Top && templates.GetDefaultEntityComponent<GroundedComponent>(object.name);
    return stands || (collision && collision->isSolid);
}

bool Connect(const LevelDefinition& level, const EntityPool& templates, Coordinate from, Coordinate to) {
    OpenCells cells(level, templates);
    std::vector<PathfinderNode> way;
    Pathfinder(cells).FindPath(from, to, way);
    // A cell is connected to itself, even if the search returns no nodes or something on the cell
    // closes it.
    return from == to || !way.empty();
}

} // namespace warren::OpenWays
