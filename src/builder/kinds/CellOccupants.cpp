/*
 * Works out what is on a cell when a round starts, from the level's objects and their templates.
 * `Others` gathers the objects on the cell and the paddles and blades that reach into it from
 * neighbouring cells; `HasRoom` and `IsFreeToEnter` each test that list. `StartLayer` depends on
 * `StartsOn`, since spikes change their layer with their state. The names in the list are views
 * into the level's objects and templates, so the list must not outlive them.
 */
#include "builder/kinds/CellOccupants.h"

#include "builder/EditedLevel.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/machines/SpikesToggleComponent.h"

#include <algorithm>

namespace warren::CellOccupants {

namespace {

Occupant OccupantOf(const EntityPool& templates, std::string_view entityName) {
    const auto* collision = templates.GetDefaultEntityComponent<CollisionComponent>(entityName);
    return {.entityName = entityName,
            .isSolid = collision && collision->isSolid,
            .isGrounded = templates.GetDefaultEntityComponent<GroundedComponent>(entityName) != nullptr};
}

// The part of a piston or saw that is on the next cell. Empty for other objects.
std::string_view PartInFront(const EditedLevel& level, const TileObject& object) {
    // A paddle counts only if `StartsOn` holds for the piston, a blade without such a test.
    if (const auto* piston = level.templates.GetDefaultEntityComponent<PistonComponent>(object.name))
        return StartsOn(level, object) ? std::string_view(piston->paddleName) : "";
    const auto* saw = level.templates.GetDefaultEntityComponent<RotatingSawComponent>(object.name);
    return saw ? std::string_view(saw->sawTemplate) : "";
}

template<class Visit>
void VisitOthersAt(const EditedLevel& level, const TileObject& object, Coordinate cell, const Visit& visit) {
    const auto& tile = level.definition.TileAtCoordinate(cell);
    if (!tile)
        return;
    for (const TileObjectPtr& other : tile->objects) {
        // Skips the object itself, which may still be on the cell or next to it, so that it isn't
        // blocked by itself or by its own part.
        if (other->id != object.id)
            visit(*other);
    }
}

} // namespace

std::vector<Occupant> Others(const EditedLevel& level, const TileObject& object, Coordinate cell) {
    std::vector<Occupant> others;
    VisitOthersAt(level, object, cell, [&](const TileObject& other) {
        Occupant& occupant = others.emplace_back(OccupantOf(level.templates, other.name));
        occupant.layer = StartLayer(level, other);
        occupant.ownLayer = other.layer;
    });
    for (const Direction direction : DirectionHelper::Enumerator()) {
        VisitOthersAt(level, object, cell.CoordinateInDirection(direction), [&](const TileObject& neighbour) {
            // Only a neighbour that faces this cell reaches into it: one to the east must face
            // west.
            if (neighbour.StartDirection() != DirectionExtensions::Opposite(direction))
                return;
            const std::string_view part = PartInFront(level, neighbour);
            if (part.empty())
                return;
            Occupant& occupant = others.emplace_back(OccupantOf(level.templates, part));
            // A part is counted on the middle layer, whatever the layer of its owner.
            occupant.layer = occupant.ownLayer = TileLayer::Middle;
            occupant.isPart = true;
        });
    }
    return others;
}

bool HasRoom(const EditedLevel& level, const TileObject& object, Coordinate cell) {
    return std::ranges::none_of(Others(level, object, cell), [](const Occupant& other) {
        // Uses the layer at the start of the round, so lowered spikes leave room, while raised
        // ones don't if they are solid.
        return other.isSolid && other.layer == TileLayer::Middle;
    });
}

bool IsFreeToEnter(const EditedLevel& level, const TileObject& object, Coordinate cell) {
    return std::ranges::none_of(Others(level, object, cell), [](const Occupant& other) {
        return other.isGrounded && other.ownLayer != TileLayer::Top;
    });
}

bool StartsOn(const EditedLevel& level, const TileObject& object) {
    if (level.definition.HasPositionalMovement(object))
        return level.definition.GetPositionalMovement(object)->StartsOff();
    return !object.HasStartFeature(StartFeature::OffState);
}

TileLayer StartLayer(const EditedLevel& level, const TileObject& object) {
    // Only spikes change layers: `Middle` when they start on, `Bottom` when they start off.
    if (!level.templates.GetDefaultEntityComponent<SpikesToggleComponent>(object.name))
        return object.layer;
    return StartsOn(level, object) ? TileLayer::Middle : TileLayer::Bottom;
}

} // namespace warren::CellOccupants
