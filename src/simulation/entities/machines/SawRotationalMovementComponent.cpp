/*
 * Keeps a saw blade in step with its rotating rod and chooses where the rod comes to rest. The
 * base class calls the three overrides: after each change of angle, when the rotation is about to
 * stop, and when the ease has ended. The resting angle is the nearest multiple of 45 degrees, or a
 * neighbour of it if an obstacle there would make the blade recoil.
 */
#include "simulation/entities/machines/SawRotationalMovementComponent.h"

#include "core/VectorExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>

namespace warren {

void SawRotationalMovementComponent::OnCreate() {
    _rotatingSaw = GetComponent<RotatingSawComponent>();
}

void SawRotationalMovementComponent::RotationalMovementDidRotateTo(float) {
    _rotatingSaw->UpdateSawPosition();
}

float SawRotationalMovementComponent::RotationalMovementWillStopRotating(float endRotation) const {
    constexpr float Step = 45;
    // 350 is rounded to 360, which NormalizedRotation turns into 0.
    return AdjustRotationForContactedObjects(NormalizedRotation(FloatExtensions::RoundNearest(endRotation, Step)));
}

void SawRotationalMovementComponent::RotationalMovementDidStopRotating() {
    // The rod may have no blade, here as in IsBlockedTowards.
    if (_rotatingSaw->sawEntity)
        _rotatingSaw->sawEntity->positionTracker->ClearTranslation();
}

// Returns the given angle. If the blade can't rest there, returns the neighbouring angle that is closer to the blade.
float SawRotationalMovementComponent::AdjustRotationForContactedObjects(float rotation) const {
    Direction8 direction = DirectionHelper::Direction8FromRotation(rotation);
    if (IsBlockedTowards(direction)) {
        const Direction8 ahead = DirectionExtensions::Rotate(direction, IsClockwise());
        const Direction8 behind = DirectionExtensions::Rotate(direction, !IsClockwise());
        // A clockwise rod stopped at 70 degrees is rounded to 90. If that is blocked, the choice
        // is between 135 and 45, and 45 wins because the blade is closer to it. On a tie the rod
        // turns back.
        direction = BladeDistanceTo(ahead) < BladeDistanceTo(behind) ? ahead : behind;
    }
    return DirectionExtensions::ToDegrees(direction);
}

Vector2 SawRotationalMovementComponent::PlaceTowards(Direction8 direction) const {
    return entity->WorldCenter() + DirectionExtensions::ToVector2(direction);
}

bool SawRotationalMovementComponent::IsBlockedTowards(Direction8 direction) const {
    constexpr float SearchRadius = 0.5f;
    LevelEntity* blade = _rotatingSaw->sawEntity;
    if (!blade || !entity->environment)
        return false;
    const auto found = entity->environment->EntitiesWithinRadius(SearchRadius, PlaceTowards(direction));
    return std::ranges::any_of(found, [blade](const LevelEntity* other) {
        // The blade itself may be within the radius and must not block its own resting place.
        return other != blade && other->kind.IsObstacle() && other->collisionComponent &&
               other->collisionComponent->ShouldRecoilCollidingEntity(*blade);
    });
}

float SawRotationalMovementComponent::BladeDistanceTo(Direction8 direction) const {
    // Needs a blade. That holds because IsBlockedTowards returns false without one, and the
    // distances are compared only after it returned true.
    return VectorExtensions::DistanceTo(_rotatingSaw->sawEntity->WorldCenter(), PlaceTowards(direction), 4);
}

} // namespace warren
