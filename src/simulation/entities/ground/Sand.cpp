#include "simulation/entities/ground/Sand.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>

namespace warren::Sand {

bool IsStillGround(const LevelEnvironment& environment, Coordinate coordinate) {
    const LevelEntity* ground = environment.GroundEntityAtStartCoordinate(coordinate);
    return GroundComponentExtensions::GetGroundType(ground) == GroundType::Solid &&
           !PositionalMovementComponentExtensions::HasPositionalMovement(ground);
}

namespace {

bool IsOpenTowards(const LevelEnvironment& environment, Coordinate ground, Direction side) {
    return !IsStillGround(environment, ground.CoordinateInDirection(side));
}

} // namespace

// Sand lies under the edge tiles of solid ground, and on the cells next to them. It reaches a diagonal cell only if
// neither of the two cells between has solid ground.
bool IsAtCoordinate(const LevelEnvironment& environment, Coordinate coordinate) {
    if (IsStillGround(environment, coordinate)) {
        return std::ranges::any_of(DirectionHelper::Enumerator(),
                                   [&](Direction side) { return IsOpenTowards(environment, coordinate, side); });
    }
    return std::ranges::any_of(DirectionHelper::Enumerator8(), [&](Direction8 direction) {
        const Coordinate ground = coordinate.CoordinateInDirection(DirectionExtensions::Opposite(direction));
        return IsStillGround(environment, ground) &&
               std::ranges::all_of(DirectionExtensions::ToDirections(direction),
                                   [&](Direction side) { return IsOpenTowards(environment, ground, side); });
    });
}

} // namespace warren::Sand
