/*
 * Moves an entity along one step and finds out what follows at its end. Advance aims the step anew
 * on each call, because the grounds at both ends may move while it runs; FindSequel then reads the
 * ground at the end. MovementComponent must have set the easer and the projected landing before it
 * calls Advance.
 */
#include "simulation/entities/movement/MoveOperation.h"

#include "core/VectorExtensions.h"
#include "engine/Reproducible.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <cmath>

namespace warren {

namespace {

Vector3 ToVector3(Vector2 v) {
    return {v.x, v.y, 0};
}

// Measures in x and y only. If the end is 2 tiles away, the way is scaled by 1/2 and then by
// 1.4142, so the step ends 1.4142 tiles from its start. A distance of zero never reaches the
// division.
Vector3 ClampToReach(Vector3 start, Vector3 end) {
    const Vector3 way = end - start;
    const float distance = std::sqrt(way.x * way.x + way.y * way.y);
    return distance > MoveOperation::Reach ? start + way * (1 / distance) * MoveOperation::Reach : end;
}

bool EndsInOpenPortal(const LevelEntity* landing) {
    const LevelEntity* portal = landing ? landing->groundComponent->BottomLayerEntity() : nullptr;
    return portal && portal->portalComponent && portal->portalComponent->IsOpen();
}

} // namespace

bool MoveOperation::IsProjectedOffLand() const {
    const LevelEntity* landing = ProjectedLandingEntity();
    return !landing || DestroyComponentExtensions::IsDestroyed(landing);
}

MoveOperation::Sequel MoveOperation::FindSequel() const {
    const LevelEntity* landing = ProjectedLandingEntity();
    // The order matters: a hole wins over ice, and ice wins over an open portal.
    if (GroundComponentExtensions::ContainsHole(landing))
        return Sequel::Hole;
    if (ShouldSlipOnComplete())
        return Sequel::Slip;
    return EndsInOpenPortal(landing) ? Sequel::Portal : Sequel::None;
}

bool MoveOperation::ShouldSlipOnComplete() const {
    // An entity that is thrown back stops on ice, while one that is pushed slips on.
    if (type == Type::Recoil && !isBeingPushed)
        return false;
    const LevelEntity* landing = ProjectedLandingEntity();
    // A step that ends on the ground where it began doesn't lead to a slip.
    return landing && landing->groundComponent->isSlippery && landing != FromLandingEntity() &&
           !ItemInventoryComponentExtensions::HasCrown(entity, ElementalType::Ice);
}

bool MoveOperation::ShouldUseConstantTimeScale() const {
    return !entity->characterComponent || entity == entity->environment->localPlayer;
}

Vector2 MoveOperation::ExpectedEndPosition(float timeScaledTicksFromNow) const {
    if (const LevelEntity* landing = ProjectedLandingEntity())
        return entity->environment->moveLandingProjector->FutureGroundPosition(*landing, timeScaledTicksFromNow);
    return projectedLanding->position;
}

void MoveOperation::UpdateStartPosition() {
    if (type == Type::Recoil)
        return;
    const LevelEntity* ground = MovementComponentExtensions::CurrentLandingEntity(entity);
    positionEaser->start =
        ToVector3(ground ? ground->WorldCenter() : MovementComponentExtensions::CurrentLandingPosition(entity));
}

void MoveOperation::Advance(int ticks) {
    LevelEntity* ground = MovementComponentExtensions::CurrentLandingEntity(entity);
    const LevelEntity* landing = ProjectedLandingEntity();
    // A step back to the same ground leaves the entity grounded and its start unchanged. Otherwise
    // the start follows the ground that the entity is leaving.
    if (ground != landing) {
        if (ground && GroundedComponentExtensions::GroundEntityToCenterTo(entity, false) == ground)
            entity->groundedComponent->UngroundFrom(ground);
        UpdateStartPosition();
    }
    // From here on, ExpectedEndPosition falls back to the stored position, as the ground no longer
    // exists.
    if (DestroyComponentExtensions::IsDestroyed(landing))
        projectedLanding->ground = {};

    VectorEaser& easer = *positionEaser;
    // Aims at where the ground will be when the remaining ticks are over, not at where it is now.
    // This must come before the update, which uses the new end.
    easer.end = ClampToReach(easer.start, ToVector3(ExpectedEndPosition(easer.TicksUntilComplete())));
    const Vector3 position = easer.Update(static_cast<float>(ticks));
    entity->positionTracker->UpdatePosition({position.x, position.y});
}

int32_t MoveOperation::StateHash() const {
    const auto bits = static_cast<int32_t>(type);
    // Copies the type into both halves of the hash: Move (1) becomes 0x00010001 and Recoil (2)
    // becomes 0x00020002.
    int32_t hash = (bits | bits << 16) ^ static_cast<int32_t>(tileDirection);
    if (positionEaser)
        hash ^= FloatHash(positionEaser->elapsed) ^ FloatHash(positionEaser->tickDuration);
    return hash;
}

std::string MoveOperation::Description() const {
    std::string description = "[" + std::string(NameOf(type)) + " - " + std::string(NameOf(tileDirection));
    if (positionEaser) {
        description += " (" + FloatExtensions::ToString(positionEaser->elapsed) + "/" +
                       FloatExtensions::ToString(positionEaser->tickDuration) + ")";
    }
    description += "]";
    if (mover && mover != entity)
        description += " moved by " + mover->Description();
    return description;
}

} // namespace warren
