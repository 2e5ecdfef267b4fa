#include "play/NextHop.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/MoveOperationFactory.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

bool IsLockThatOpens(const LevelEntity& entity) {
    return entity.GetObstacleType() == ObstacleType::Lock && entity.triggerComponent &&
           entity.triggerComponent->isTriggered && !FreezableComponentExtensions::IsAnimationFrozen(&entity);
}

bool IsBeforeLockThatOpens(const LevelEntity& player, Direction direction) {
    constexpr float Reach = 1.1f;
    return std::ranges::any_of(player.environment->EntitiesWithinRadius(Reach, player.WorldCenter()),
                               [&](const LevelEntity* other) {
                                   return IsLockThatOpens(*other) && player.DirectionTowards(*other) == direction;
                               });
}

bool EndsInLiquidOrSpikes(LevelEntity& player, Direction direction) {
    const LevelEnvironment& level = *player.environment;
    const MoveOperationPtr hop =
        level.moveOperationFactory->MoveOperationForMoveInDirection(player, direction, &player);
    hop->projectedLanding = level.moveLandingProjector->ProjectedLandingForMoveOperation(*hop);
    if (hop->IsProjectedOffLand())
        return true;
    const GroundComponent& ground = *hop->ProjectedLandingEntity()->groundComponent;
    const LevelEntity* spikes = ground.GroundedObstacleOfType(ObstacleType::Spikes);
    return spikes && !FlatnessComponentExtensions::IsFlat(spikes);
}

} // namespace

void NextHop::Ask(Direction direction) {
    _direction = direction;
    _age = 0;
    _offer = nullptr;
}

bool NextHop::IsDue(LevelEntity& player) const {
    if (_direction == Direction::None || IsBeforeLockThatOpens(player, _direction) || IsMistaken(player))
        return false;
    const bool isAtRest = !player.isMoving && !player.movementComponent->queuedMoveOperation &&
                          !player.groundedComponent->IsAttemptingToUnstick();
    return !_offer || isAtRest;
}

// Unless he is about to be thrown back.
void NextHop::OnOffered(const LevelEntity& player) {
    const MoveOperationPtr& queued = player.movementComponent->queuedMoveOperation;
    _offer = queued->mover == &player ? queued : nullptr;
}

void NextHop::Advance(const LevelEntity& player, float seconds) {
    constexpr float LongestWait = 0.25f;
    constexpr float QuickestGlance = 0.3f;
    _secondsToNotice = MovementComponentExtensions::IsRecoiling(&player) ? QuickestGlance : _secondsToNotice - seconds;
    if (_direction == Direction::None)
        return;
    if (!IsBeforeLockThatOpens(player, _direction))
        _age += seconds;
    if (_age > LongestWait || IsTaken(player))
        Forget();
}

bool NextHop::IsMistaken(LevelEntity& player) const {
    const bool wasAskedUnseeing = _secondsToNotice + _age > 0;
    return wasAskedUnseeing && EndsInLiquidOrSpikes(player, _direction);
}

// A web takes it too, and only lets him struggle.
bool NextHop::IsTaken(const LevelEntity& player) const {
    return _offer && (_offer->positionEaser || player.movementComponent->lastMoveOperation == _offer);
}

} // namespace warren
