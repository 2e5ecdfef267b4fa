#include "play/NextHop.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <utility>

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

Vector2 PlaceAhead(const LevelEntity& player, Direction direction) {
    return MovementComponentExtensions::ProjectedLandingPosition(&player) + DirectionExtensions::ToVector2(direction);
}

bool IsIceAhead(const LevelEntity& player, Direction direction) {
    const LevelEntity* ground = player.environment->GroundEntityAtPosition(PlaceAhead(player, direction));
    return ground && ground->groundComponent->isSlippery;
}

// Who carries a potion of land makes some where he lands.
bool LeadsIntoLiquid(const LevelEntity& player, Direction direction) {
    if (player.itemInventoryComponent->ItemWithType(ItemType::PotionLand))
        return false;
    const auto ticks = static_cast<float>(player.movementComponent->MoveDurationInTimeScaledTicks());
    return !player.environment->moveLandingProjector->MoveLandingForEntity(player, PlaceAhead(player, direction), ticks)
                .Ground();
}

} // namespace

void NextHop::Ask(Direction direction) {
    constexpr float SecondsToSeeHimGo = 0.4f;
    if (direction != Direction::None && std::exchange(_throughLock, Direction::None) == direction &&
        _sinceKeyTurned < SecondsToSeeHimGo)
        return;
    _direction = direction;
    _age = 0;
    _offer = nullptr;
}

bool NextHop::IsDue(const LevelEntity& player) const {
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
    const bool isThrownBack = MovementComponentExtensions::IsRecoiling(&player);
    _sinceThrownBack = isThrownBack ? 0 : _sinceThrownBack + seconds;
    if (isThrownBack && _direction == Direction::None && HasOpenedLock(player)) {
        Ask(_taken);
        _throughLock = _taken;
    }
    _sinceKeyTurned += seconds;
    if (_direction == Direction::None)
        return;
    if (_direction == _throughLock)
        _sinceKeyTurned = 0;
    if (!IsBeforeLockThatOpens(player, _direction))
        _age += seconds;
    const bool isTaken = IsTaken(player);
    if (isTaken)
        _taken = _direction;
    if (isTaken || _age > LongestWait)
        Forget();
}

// On ice he would slide on, who knows where to.
bool NextHop::HasOpenedLock(const LevelEntity& player) const {
    return IsBeforeLockThatOpens(player, _taken) && !IsIceAhead(player, _taken);
}

// Many plan two hops at once, and only look where the first one ended after the second.
bool NextHop::IsMistaken(const LevelEntity& player) const {
    constexpr float SecondsToThinkAgain = 0.9f;
    return _sinceThrownBack - _age < QuickestGlance + SecondsToThinkAgain && LeadsIntoLiquid(player, _direction);
}

// A web takes it too, and only lets him struggle.
bool NextHop::IsTaken(const LevelEntity& player) const {
    return _offer && (_offer->positionEaser || player.movementComponent->lastMoveOperation == _offer);
}

} // namespace warren
