/*
 * Draws the step sign on moving ground that the rabbit could step onto. Draw sorts out the ground
 * it stands on, what is linked to that and what does not move, and TakesOnBoard decides on the
 * rest. That takes three answers: a jump now lands there, the ground is still near in 16 ticks,
 * and nothing on it blocks the rabbit.
 */
#include "presentation/signs/FerryStepMarker.h"

#include "core/VectorExtensions.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/FollowCostComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Asks whatever is grounded on the ferry, wherever on it that stands. An entity without a follow
// cost does not block; a cost equal to BlockedCost already does.
bool IsFree(const LevelEntity& ferry, const LevelEntity& rabbit) {
    return std::ranges::none_of(ferry.groundComponent->GroundedEntities(), [&rabbit](const LevelEntity* other) {
        return other->followCostComponent &&
               other->followCostComponent->CurrentCost(rabbit) >= FollowCostComponent::BlockedCost;
    });
}

// Whether the rabbit can step onto the moving ground now, and also a moment later, when the player has had time to
// react.
bool TakesOnBoard(const LevelEntity& ferry, const LevelEntity& rabbit) {
    constexpr float TicksToReact = 16;
    constexpr float Near = 0.6f;
    const MoveLandingProjector& projector = *ferry.environment->moveLandingProjector;
    const Vector2 beside = rabbit.WorldCenter() + DirectionExtensions::ToVector2(rabbit.DirectionTowards(ferry));
    const auto ticks = static_cast<float>(rabbit.movementComponent->MoveDurationInTimeScaledTicks());
    // The landing is projected over the rabbit's own move time, the later position over
    // TicksToReact. The distance is a straight line: an offset of (0.5, 0.5) is 0.71 and too far.
    return projector.MoveLandingForEntity(rabbit, beside, ticks).Ground() == &ferry &&
           VectorExtensions::DistanceTo(projector.FutureGroundPosition(ferry, TicksToReact), beside) <= Near &&
           IsFree(ferry, rabbit);
}

} // namespace

void FerryStepMarker::Draw(DrawList& list) {
    constexpr float Reach = 1.6f; // in tiles
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    const Sprite* glow = _view->GetMedia().Sprites().Find("signs", "step");
    if (!rabbit || !glow)
        return;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(rabbit, false);
    for (const LevelEntity* entity : _view->Environment().EntitiesWithinRadius(Reach, rabbit->WorldCenter())) {
        // IsGround has to come before TakesOnBoard, because IsFree reads groundComponent
        // unchecked.
        if (entity != ground && GroundComponentExtensions::IsGround(entity) &&
            !LinkableComponentExtensions::IsLinkedTo(ground, entity) &&
            PositionalMovementComponentExtensions::HasActivePositionalMovement(entity) &&
            TakesOnBoard(*entity, *rabbit))
            list.Add(*glow, Transform2D::Of(entity->WorldCenter()), SignOrder);
    }
}

} // namespace warren
