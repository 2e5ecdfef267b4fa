/*
 * Decides which of its eight neighbours a tile joins, and turns the result into the letters and
 * corners that select animations. The rules for ground, walls and other kinds differ in the test
 * that they hand to Join(), which applies it to each neighbouring tile. Rivers skip the joints and
 * collect the sides of their inflow directly. Without a tracker nothing is joined.
 */
#include "presentation/tilesets/TileJoints.h"

#include "level/Tile.h"
#include "presentation/tilesets/LevelEntityTracker.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"

#include <algorithm>

namespace warren {

// Lists the sides that are not joined, in the fixed order n, e, s, w. A tile joined only in the
// north and west gives "es", one without joints "nesw", and one joined on all four sides "c".
std::string TileJoints::DirectionsString() const {
    std::string letters;
    for (const Direction8 side : {Direction8::North, Direction8::East, Direction8::South, Direction8::West}) {
        if (!(*this)[side])
            letters += DirectionExtensions::ToChars(side);
    }
    return letters.empty() ? "c" : letters;
}

std::vector<Direction8> TileJoints::CornerDirections() const {
    using enum Direction8;
    std::vector<Direction8> corners;
    for (const auto& [corner, row, column] : {std::array{NorthWest, North, West}, std::array{NorthEast, North, East},
                                              std::array{SouthWest, South, West}, std::array{SouthEast, South, East}}) {
        // An inner corner needs both adjacent sides joined and the diagonal not. With joints in
        // the north and west but none in the north-west, that corner is listed; if the north is
        // open too, it isn't.
        if ((*this)[row] && (*this)[column] && !(*this)[corner])
            corners.push_back(corner);
    }
    return corners;
}

namespace {

// The object's entity in a running level. Null if the tracker belongs to a stored level.
const LevelEntity* EntityOf(const TileObject& object, const IEntityTracker& tracker) {
    const auto* running = dynamic_cast<const LevelEntityTracker*>(&tracker);
    return running ? running->EntityOf(object) : nullptr;
}

// Returns the pointer by value, so that the ground stays valid when the tracker replaces its tile
// on the next request.
TileObjectPtr GroundAt(Coordinate coordinate, const IEntityTracker& tracker) {
    const std::shared_ptr<Tile>& tile = tracker.TileAtCoordinate(coordinate);
    return tile ? tile->GroundObject() : nullptr;
}

bool IsLinked(const TileObject* object, const TileObject* other, const IEntityTracker& tracker) {
    return object && other && tracker.AreGroundsLinked(*object, *other);
}

template<class Test> TileJoints Join(const TileObject& object, const IEntityTracker* tracker, const Test& test) {
    TileJoints joints;
    // Without a tracker the loop never runs, so a test can use the tracker without checking it.
    for (int i = 1; tracker && i <= 8; ++i) {
        const auto direction = static_cast<Direction8>(i);
        // A LevelEntityTracker replaces this tile on its next request. A test must therefore not
        // ask the tracker for another tile while it still uses its own.
        const std::shared_ptr<Tile>& tile =
            tracker->TileAtCoordinate(object.startCoordinate.CoordinateInDirection(direction));
        joints.Set(direction, tile && test(*tile));
    }
    return joints;
}

template<class Test>
TileJoints JoinKind(const TileObject& object, const IEntityTracker* tracker, const Test& joinsObject) {
    const TileObjectPtr ground = tracker ? GroundAt(object.startCoordinate, *tracker) : nullptr;
    // An object without ground counts as standing still.
    const bool isMoving = ground && tracker->HasPositionalMovement(*ground);
    return Join(object, tracker, [&](const Tile& tile) {
        const TileObjectPtr& other = tile.GroundObject();
        // The neighbour needs ground as well as a matching object. After that, movement decides:
        // on moving ground only linked grounds join, on still ground only those that are still
        // too.
        if (!other || std::ranges::none_of(tile.objects, joinsObject))
            return false;
        return isMoving ? IsLinked(ground.get(), other.get(), *tracker) : !tracker->HasPositionalMovement(*other);
    });
}

} // namespace

TileJoints TileJointRules::OfGround(const TileObject& object, const IEntityTracker* tracker) {
    const bool isMoving = tracker && tracker->HasPositionalMovement(object);
    return Join(object, tracker, [&](const Tile& tile) {
        const TileObjectPtr& other = tile.GroundObject();
        if (!other || !other->IsGroundType(GroundType::Solid))
            return false;
        // Still land next to moving land keeps an open side, since the two can drift apart.
        return isMoving ? IsLinked(&object, other.get(), *tracker) : !tracker->HasPositionalMovement(*other);
    });
}

TileJoints TileJointRules::OfWall(const TileObject& object, const IEntityTracker* tracker) {
    const auto isBurning = [tracker](const TileObject& wall) {
        return BurnableComponentExtensions::IsBurning(EntityOf(wall, *tracker));
    };
    // GroundAt() needs a tracker, so this can't be left to Join().
    if (!tracker)
        return {};
    const TileObjectPtr ground = GroundAt(object.startCoordinate, *tracker);
    return Join(object, tracker, [&](const Tile& tile) {
        const TileObjectPtr& similar = tile.ObjectSimilarTo(object);
        if (!similar)
            return false;
        const TileObjectPtr& other = tile.GroundObject();
        // The two checks cover both directions: a wall on moving ground joins only walls on linked
        // ground, and a wall on still ground doesn't join one on unlinked moving ground. If
        // neither ground moves, both checks are passed.
        if (ground && tracker->HasPositionalMovement(*ground) && !IsLinked(ground.get(), other.get(), *tracker))
            return false;
        if (other && tracker->HasPositionalMovement(*other) && !IsLinked(other.get(), ground.get(), *tracker))
            return false;
        // Only the neighbour is examined, so a burning wall opens the sides of the walls around
        // it.
        return !isBurning(*similar);
    });
}

TileJoints TileJointRules::OfSameKind(const TileObject& object, const IEntityTracker* tracker) {
    return JoinKind(object, tracker, [&](const TileObjectPtr& other) { return other->name == object.name; });
}

TileJoints TileJointRules::OfGroundIce(const TileObject& object, const IEntityTracker* tracker) {
    return JoinKind(object, tracker, [&](const TileObjectPtr& other) {
        if (other->name != object.name)
            return false;
        const LevelEntity* entity = EntityOf(*other, *tracker);
        const FreezableComponent* freezable = entity ? entity->freezableComponent : nullptr;
        // Without an entity or a FreezableComponent, the name alone decides, as for ice in a
        // stored level.
        return !freezable || (freezable->IsEnabled() && !freezable->skipUpdates);
    });
}

std::string TileJointRules::IntakeDirectionsString(const TileObject& river, const IEntityTracker* tracker) {
    std::string letters;
    for (const Direction side : DirectionHelper::Enumerator()) {
        const std::shared_ptr<Tile> tile =
            tracker ? tracker->TileAtCoordinate(river.startCoordinate.CoordinateInDirection(side)) : nullptr;
        const TileObjectPtr other = tile ? tile->ObjectInLayer(TileLayer::WaterSurface) : nullptr;
        // A river counts only if it flows towards this tile: the one in the west must point east,
        // and then adds "w". One that merely passes by adds nothing.
        if (other && other->IsObstacleType(ObstacleType::River) &&
            other->StartDirection() == DirectionExtensions::Opposite(side))
            letters += DirectionExtensions::ToChar(side);
    }
    return letters.empty() ? "c" : letters;
}

} // namespace warren
