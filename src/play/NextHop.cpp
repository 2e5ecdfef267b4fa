/*
 * Remembers the hop that was asked for until the rabbit can make it, so that a request made during
 * another hop isn't lost. Ask stores the direction, IsDue tells when to queue the move, and
 * OnOffered keeps the queued operation, by which Advance recognises that the hop was taken.
 * Advance also drops a hop that has become too old. If a taken hop is thrown back by a lock that
 * is opening, it is chosen again, and a direction asked for meanwhile is kept for the time after
 * it.
 */
#include "play/NextHop.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/destruction/CharmableComponent.h"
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

// A frozen lock doesn't count, even if it is triggered, so no hop is held back for it.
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

// A charmed entity that moves off in the same direction is about to free its tile, so the hop is
// held back instead of being made against it.
bool IsBehindWhoMakesWay(const LevelEntity& player, Direction direction) {
    constexpr float Reach = 1.25f;
    return std::ranges::any_of(
        player.environment->EntitiesWithinRadius(Reach, player.WorldCenter()), [&](const LevelEntity* other) {
            return other->isMoving && other->charmableComponent && other->charmableComponent->isAffected &&
                   MovementComponentExtensions::FacingDirection(*other) == direction &&
                   player.DirectionTowards(*other) == direction;
        });
}

// While this is true, the hop isn't due, but it doesn't grow older either, so a slow lock can't
// make it expire.
bool HasToWait(const LevelEntity& player, Direction direction) {
    const GroundedComponent& grounded = *player.groundedComponent;
    return (grounded.isStuck && grounded.IsAttemptingToUnstick()) || IsBeforeLockThatOpens(player, direction) ||
           IsBehindWhoMakesWay(player, direction);
}

// Counts from where the current hop will end, because the next one may be asked for in mid-air.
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
    const bool isGoingIn = !_isKeyTurning && _sinceKeyTurned < SecondsToSeeHimGo;
    // Ignores a repeated request for the hop that already leads through the lock. The exchange
    // comes first, so any request uses up _throughLock, and at most one is ignored.
    if (std::exchange(_throughLock, Direction::None) == direction && isGoingIn)
        return;
    if (direction == DirectionExtensions::Opposite(_direction))
        Forget(); // nobody goes in only to come out again
    // While the key turns, _direction is reserved for the hop through the lock. A later request
    // replaces the one waiting behind it.
    if (_isKeyTurning)
        _behindLock = direction;
    else
        Choose(direction);
}

void NextHop::Forget() {
    _behindLock = Direction::None;
    ChooseNext();
}

void NextHop::Choose(Direction direction) {
    _direction = direction;
    _age = 0;
    _offer = nullptr;
}

// Moves on to the hop behind the lock, or to none if nothing was asked for.
void NextHop::ChooseNext() {
    _isKeyTurning = false;
    Choose(std::exchange(_behindLock, Direction::None));
}

void NextHop::GoThroughLock() {
    // Must be saved before Choose overwrites it. If N was taken and E asked for meanwhile, N is
    // chosen again and E waits behind the lock. If S was asked for, Ask gives up N and chooses S.
    const Direction askedMeanwhile = _direction;
    Choose(_taken);
    _throughLock = _taken;
    _isKeyTurning = true;
    _sinceKeyTurned = 0;
    if (askedMeanwhile != Direction::None)
        Ask(askedMeanwhile);
}

bool NextHop::IsDue(const LevelEntity& player) const {
    if (_direction == Direction::None || HasToWait(player, _direction) || IsMistaken(player))
        return false;
    // A hop that hasn't been offered is due even in mid-air. After an offer, it is due again only
    // if the rabbit rests with nothing queued, which means that the offer came to nothing.
    return !_offer || (!player.isMoving && !player.movementComponent->queuedMoveOperation);
}

// Unless he is about to be thrown back.
void NextHop::OnOffered(const LevelEntity& player) {
    // A move must be queued when this is called. If its mover is someone else, _offer stays null,
    // and the hop remains due.
    const MoveOperationPtr& queued = player.movementComponent->queuedMoveOperation;
    _offer = queued->mover == &player ? queued : nullptr;
}

void NextHop::Advance(const LevelEntity& player, float seconds) {
    constexpr float LongestWait = 0.25f;
    const bool isThrownBack = MovementComponentExtensions::IsRecoiling(&player);
    _sinceThrownBack = isThrownBack ? 0 : _sinceThrownBack + seconds;
    _sinceKeyTurned = _isKeyTurning ? 0 : _sinceKeyTurned + seconds;
    // This has to come before the check for a lock, which looks in the direction of the hop taken
    // last.
    if (IsTaken(player)) {
        _taken = _direction;
        ChooseNext();
    }
    if (isThrownBack && !_isKeyTurning && HasOpenedLock(player))
        GoThroughLock();
    if (!HasToWait(player, _direction))
        _age += seconds;
    // Waiting time isn't part of the age, so this drops only a hop that could have been made for a
    // quarter of a second.
    if (_age > LongestWait)
        ChooseNext();
}

// On ice he would slide on, who knows where to.
bool NextHop::HasOpenedLock(const LevelEntity& player) const {
    // Looks along _taken, since _direction may already hold the next request.
    return IsBeforeLockThatOpens(player, _taken) && !IsIceAhead(player, _taken);
}

// Many plan two hops at once, and only look where the first one ended after the second.
bool NextHop::IsMistaken(const LevelEntity& player) const {
    constexpr float SecondsToThinkAgain = 0.9f;
    // The difference tells how long after the throw-back the hop was asked for, if it never had to
    // wait: 0.5 seconds since the throw-back and an age of 0.2 give 0.3. It is negative if the
    // request came first, which counts as mistaken, too. The landing is projected only for such
    // early requests.
    return _sinceThrownBack - _age < QuickestGlance + SecondsToThinkAgain && LeadsIntoLiquid(player, _direction);
}

// A web takes it too, and only lets him struggle.
bool NextHop::IsTaken(const LevelEntity& player) const {
    return _offer && (_offer->positionEaser || player.movementComponent->lastMoveOperation == _offer);
}

} // namespace warren
