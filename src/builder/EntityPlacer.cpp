/*
 * Works out which further operations an edit needs to keep the level consistent: what to erase,
 * where to add ground, what to drop, and which ids are free. The functions read the definition and
 * the default components of the kinds, and return operations instead of changing the level;
 * AssignFreeIds changes only the object passed in. ClearingOperationsForPlace and
 * ClearingOperationsForErase complement each other: the first makes room and ground for a new
 * object, the second deals with what stood on ground that goes away.
 */
#include "builder/EntityPlacer.h"

#include "builder/EditedLevel.h"
#include "builder/ObjectsInTheWay.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/PropertyOperations.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/OpenWays.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <array>

namespace warren::EntityPlacer {

namespace {

// Grounded objects without movement are erased together with their ground, while those that can
// move drop; ClearingOperationsForErase relies on this distinction.
bool IsStatic(const EditedLevel& level, const TileObject& object) {
    return IsGrounded(level, object.name) && !level.templates.GetDefaultEntityComponent<MovementComponent>(object.name);
}

bool IsIdUsed(const EditedLevel& level, std::string_view id) {
    return level.definition.TileObjectWithId(id, true) != nullptr;
}

bool NeedsGround(const EditedLevel& level, const TileObject& object, bool shouldFloat) {
    return !shouldFloat && IsGrounded(level, object.name) && !FloatsInTheme(level, object.name);
}

void AddGround(const EditedLevel& level, Coordinate cell, GroupedBuilderOperation::Operations& operations) {
    const TileObjectPtr ground = LocalBuilderItemManager::GetTileObject("ground");
    // The cell in front of a gate can lie outside the grid. It then gets no ground.
    if (!ground || !level.definition.IsCoordinateWithinGrid(cell))
        return;
    ground->startCoordinate = cell;
    operations.push_back(std::make_unique<PlaceOperation>(*ground, true));
}

// Whether the object would stop players in front of a gate. The rabbit doesn't: in a lobby, it may start there.
bool ClosesDoorstep(const EditedLevel& level, const TileObject& object) {
    return !object.IsSpecialType(SpecialType::Rabbit) && OpenWays::IsClosedBy(object, level.templates);
}

} // namespace

std::string FreeId(const EditedLevel& level) {
    return TileObject::GenerateId(level.random, [&level](std::string_view id) { return IsIdUsed(level, id); });
}

std::string FreeIdFor(const EditedLevel& level, const TileObject& object) {
    const auto isFree = [&level](const std::string& id) { return !IsIdUsed(level, id); };
    // A gate takes the first id in `gateIds` that the level doesn't use. If there are two ids and
    // both are used, a third gate gets a random one, as other kinds do.
    const auto gateId = std::ranges::find_if(level.gateIds, isFree);
    const bool isGate = object.IsObstacleType(ObstacleType::PortalWall);
    return isGate && gateId != level.gateIds.end() ? *gateId : FreeId(level);
}

// An id that is still free is kept, so an object that was erased when picked up can keep its id
// when it is put down. The contained object is checked separately, and never gets a gate id.
void AssignFreeIds(const EditedLevel& level, TileObject& object) {
    if (object.id.empty() || IsIdUsed(level, object.id))
        object.id = FreeIdFor(level, object);
    if (object.containedObject && IsIdUsed(level, object.containedObject->id))
        object.containedObject->id = FreeId(level);
}

bool FloatsInTheme(const EditedLevel& level, std::string_view entityName) {
    const auto* floatable = level.templates.GetDefaultEntityComponent<FloatableComponent>(entityName);
    return floatable &&
           std::ranges::find(floatable->activeThemes, level.definition.theme) != floatable->activeThemes.end();
}

bool IsGround(const EditedLevel& level, const Tile& tile, const TileObject& object) {
    const auto* ground = level.templates.GetDefaultEntityComponent<GroundComponent>(object.name);
    // A kind that floats in the theme acts as ground only where the cell has no ground object. It
    // needs a GroundComponent in either case.
    return ground && (ground->isGround || (!tile.GroundObject() && FloatsInTheme(level, object.name)));
}

bool StandsOnAnyGround(const TileObject& object) {
    return object.IsItem() || object.IsSpecialType(SpecialType::Rabbit);
}

bool IsGrounded(const EditedLevel& level, std::string_view entityName) {
    return level.templates.GetDefaultEntityComponent<GroundedComponent>(entityName) != nullptr;
}

// Only checks whether there is ground beside the cell in front. That cell itself may be empty, because placing the gate
// adds ground there.
bool CanBeEntered(const EditedLevel& level, const TileObject& object, Coordinate cell) {
    if (!object.IsObstacleType(ObstacleType::PortalWall))
        return true;
    const Coordinate inFront = cell.CoordinateInDirection(Direction::South);
    // North is missing because the gate itself stands there.
    constexpr std::array WaysThere = {Direction::West, Direction::South, Direction::East};
    return level.definition.IsCoordinateWithinGrid(inFront) && std::ranges::any_of(WaysThere, [&](Direction way) {
               const std::shared_ptr<Tile> tile = level.definition.TileAtCoordinate(inFront.CoordinateInDirection(way));
               return tile && tile->GroundObject();
           });
}

bool HasDoorstep(const EditedLevel& level, const TileObject& gate) {
    const Coordinate inFront = gate.startCoordinate.CoordinateInDirection(Direction::South);
    const std::shared_ptr<Tile> tile = level.definition.TileAtCoordinate(inFront);
    return tile && tile->HasSolidGround();
}

bool BlocksGate(const EditedLevel& level, const TileObject& object, Coordinate cell) {
    // Gates are entered from the south, so an object is in front of a gate if the gate is in the
    // next cell to the north. The object's own id is left out, so that a gate that moves one cell
    // south isn't blocked by its old place.
    const std::shared_ptr<Tile> north = level.definition.TileAtCoordinate(cell.CoordinateInDirection(Direction::North));
    const bool isDoorstep = north && std::ranges::any_of(north->objects, [&object](const TileObjectPtr& other) {
                                return other->IsObstacleType(ObstacleType::PortalWall) && other->id != object.id;
                            });
    return isDoorstep && ClosesDoorstep(level, object);
}

GroupedBuilderOperation::Operations ClearingOperationsForPlace(const EditedLevel& level, const TileObject& object,
                                                               bool shouldFloat) {
    const bool needsGround = NeedsGround(level, object, shouldFloat);
    const std::shared_ptr<Tile> tile = level.definition.TileAtCoordinate(object.startCoordinate);

    GroupedBuilderOperation::Operations operations;
    if (tile) {
        for (const TileObjectPtr& other : FindObjectsInTheWay(level, *tile, object, needsGround)) {
            // Only an object of the same layer counts as the replacement. When ground replaces
            // ground, ClearingOperationsForErase can then let objects stay on it.
            const TileObject* replacement = other->layer == object.layer ? &object : nullptr;
            operations.push_back(std::make_unique<EraseOperation>(*other, replacement));
        }
    }
    if (auto removal = RequiredEntityRemovalOperation(level, object.name))
        operations.push_back(std::move(removal));

    // Items and the rabbit are content with any ground object. Other kinds that need ground get a
    // new one if the present one isn't solid.
    const bool hasGround = tile && (tile->HasSolidGround() || (tile->GroundObject() && StandsOnAnyGround(object)));
    if (needsGround && !hasGround)
        AddGround(level, object.startCoordinate, operations);
    if (object.IsObstacleType(ObstacleType::PortalWall)) { // players need a free cell in front of a gate
        const Coordinate inFront = object.startCoordinate.CoordinateInDirection(Direction::South);
        if (!HasDoorstep(level, object))
            AddGround(level, inFront, operations);
        const std::shared_ptr<Tile> front = level.definition.TileAtCoordinate(inFront);
        // Without a tile in front there is nothing to clear. A rabbit there stays, as
        // ClosesDoorstep excludes it.
        for (const TileObjectPtr& other : front ? front->objects : std::vector<TileObjectPtr>()) {
            if (ClosesDoorstep(level, *other))
                operations.push_back(std::make_unique<EraseOperation>(*other));
        }
    }
    return operations;
}

GroupedBuilderOperation::Operations ClearingOperationsForErase(const EditedLevel& level, const TileObject& erased,
                                                               const TileObject* replacement) {
    GroupedBuilderOperation::Operations operations;
    const std::shared_ptr<Tile> tile = level.definition.TileAtCoordinate(erased.startCoordinate);
    // Ground of the same subtype changes nothing for the objects on it, so they need no further
    // operations.
    const bool staysGround = replacement && replacement->IsGround() && replacement->subType == erased.subType;
    if (!tile || !erased.IsGround() || staysGround)
        return operations;

    GroupedBuilderOperation::Operations drops;
    for (const TileObjectPtr& other : tile->objects) {
        // When ground is replaced by ground of another subtype, items and the rabbit stay, but
        // other grounded objects are erased or dropped.
        if (other->IsGround() || (replacement && replacement->IsGround() && StandsOnAnyGround(*other)))
            continue;
        if (IsStatic(level, *other))
            operations.push_back(std::make_unique<EraseOperation>(*other));
        else if (IsGrounded(level, other->name))
            drops.push_back(std::make_unique<DropOperation>(*other));
    }
    std::ranges::move(drops, std::back_inserter(operations));
    return operations;
}

std::unique_ptr<BuilderOperation> RequiredEntityRemovalOperation(const EditedLevel& level,
                                                                 std::string_view entityName) {
    // Null means that there is nothing to remove: the kind isn't required, or the level has none.
    // If the object is contained in another one, only the container is emptied, and the container
    // stays.
    if (!level.Requires(entityName))
        return nullptr;
    const auto [object, container] = level.definition.TileObjectWithName(entityName);
    if (container)
        return std::make_unique<SetContainedObjectOperation>(*container, std::nullopt);
    return object ? std::make_unique<EraseOperation>(*object) : nullptr;
}

} // namespace warren::EntityPlacer
