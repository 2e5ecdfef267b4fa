/*
 * Runs the steps of an entity one at a time, from the queue to the landing. SyncedUpdate takes the
 * queued step, which may first have to end the running one, and then advances whichever step is
 * current. At the end of a step, the ground there decides whether it completes, goes on through a
 * hole or turns into a slip. A count of recoils and hole passes stops chains that would otherwise
 * go on forever. Events may change the current step, so methods that raise them hold their own
 * pointer to it.
 */
#include "simulation/entities/movement/MovementComponent.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/MoveOperationFactory.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/StateHash.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/HoleComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/movement/RushRule.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Returns the ground with the other end of the hole that is on this ground. Null if there is no other end.
LevelEntity* OtherEndOfHole(const LevelEntity* ground) {
    // Goes from the ground to its hole, on to the linked hole and back to the ground there,
    // because landings refer to grounds and not to holes.
    const LevelEntity* hole = HoleExtensions::GetHoleEntity(ground);
    const LevelEntity* linkedHole =
        hole && hole->linkableComponent ? hole->linkableComponent->NextLinkedEntity() : nullptr;
    return GroundedComponentExtensions::GroundEntityToCenterTo(linkedHole, false);
}

} // namespace

const Record<MovementComponent>& MovementComponent::Settings() {
    static const Record<MovementComponent> Fields = {
        Component::Settings(),
        {"moveEaseFunction", &MovementComponent::moveEaseFunction},
        {"recoilEaseFunction", &MovementComponent::recoilEaseFunction},
        {"moveSound", &MovementComponent::moveSound},
        {"moveDurationInTicks", &MovementComponent::moveDurationInTicks},
        {"recoilDurationInTicks", &MovementComponent::recoilDurationInTicks},
        {"stuckDurationInTicks", &MovementComponent::stuckDurationInTicks},
    };
    return Fields;
}

// Resets the fields without cancelling the running step, so listeners hear of no cancellation. The
// facing is also set directly and raises no event.
void MovementComponent::OnPool() {
    queuedMoveOperation = nullptr;
    lastMoveOperation = nullptr;
    SetCurrentMoveOperation(nullptr);
    _currentLanding.reset();
    _didRush = false;
    ResetThrows();
    _lastThrowTick = 0;
    direction = Direction::None;
    onFacingDirectionChanged.Clear();
    _facingDirection = Direction::None;
}

void MovementComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    direction = entity->StartDirection();
    _facingDirection = direction;
}

void MovementComponent::SyncedUpdate(int gameplayTick, int timeScaledTicks) {
    // Empties the queue before the step runs, so that a step queued while this one starts waits
    // for the next update.
    if (MoveOperationPtr queued = std::exchange(queuedMoveOperation, nullptr))
        RunOperation(std::move(queued));
    else if (_throwCount > 0 && !_currentMoveOperation && gameplayTick - _lastThrowTick > TicksToRecover)
        RecoverFromDizziness();
    // Keeps the stored position in line with moving ground, so that it is still right if the
    // ground is lost later.
    if (const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
        ground && _currentLanding)
        _currentLanding->position = ground->WorldCenter();
    // A rush has already moved the entity. The step that is current now may be the one that caused
    // the rush, and it must wait for the next update before it advances.
    const bool hasAdvanced = std::exchange(_didRush, false);

    MoveOperation* step = _currentMoveOperation.get();
    if (!step || !step->positionEaser)
        return;
    // Ends a step that was complete before this update. No sequel is looked for here, unlike in
    // AdvanceCurrentMoveOperation.
    if (step->positionEaser->IsComplete()) {
        CompleteCurrentMoveOperation();
        return;
    }
    if (step->positionEaser->IsHalfwayComplete())
        entity->environment->moveLandingProjector->ProjectAgainIfOffGround(*step);
    // A step that ignores slow time advances by 2 ticks per update, so one of 12 ticks takes 6
    // updates at any time scale.
    if (!hasAdvanced)
        AdvanceCurrentMoveOperation(step->ShouldUseConstantTimeScale() ? 2 : timeScaledTicks);
}

int32_t MovementComponent::StateHash() const {
    return RoundedPositionHash(entity->WorldCenter()) ^
           (_currentMoveOperation ? _currentMoveOperation->StateHash() : 0);
}

std::string MovementComponent::StateDescription() const {
    const std::string position = VectorExtensions::Description(entity->WorldCenter());
    return _currentMoveOperation ? position + " " + _currentMoveOperation->Description() : position;
}

void MovementComponent::SetCurrentMoveOperation(MoveOperationPtr operation) {
    _currentMoveOperation = std::move(operation);
    entity->UpdateIsMoving();
}

void MovementComponent::SetFacingDirection(Direction facing) {
    // Raises the event only if the facing has changed, and after the new value is stored, so
    // listeners can read it.
    if (std::exchange(_facingDirection, facing) != facing)
        onFacingDirectionChanged.Raise(facing);
}

void MovementComponent::TurnAround() {
    // Starts from the facing and not from `direction`, because the two can differ, for example
    // after a recoil while frozen.
    direction = DirectionExtensions::Opposite(_facingDirection);
    SetFacingDirection(direction);
}

void MovementComponent::SetCurrentLanding(MoveLanding landing) {
    // Reads the old ground before the landing is replaced. Ungrounding comes before grounding, so
    // an entity that lands on the same ground again ends up grounded to it.
    LevelEntity* oldGround = _currentLanding ? _currentLanding->Ground() : nullptr;
    _currentLanding = landing;
    if (!entity->groundedComponent)
        return;
    entity->groundedComponent->UngroundFrom(oldGround);
    if (LevelEntity* ground = landing.Ground())
        entity->groundedComponent->GroundTo(ground);
}

// Keeps the position of the landing, so that a later step still has a place to start from.
void MovementComponent::LoseGroundOfCurrentLanding() {
    if (_currentLanding)
        _currentLanding->ground = {};
}

bool MovementComponent::IsMoving() const {
    return _currentMoveOperation && _currentMoveOperation->type != MoveOperation::Type::None;
}

int MovementComponent::DurationInTimeScaledTicksForMoveType(MoveOperation::Type type) const {
    switch (type) {
    case MoveOperation::Type::Recoil:
        return RecoilDurationInTimeScaledTicks();
    case MoveOperation::Type::Slip:
        // If a move takes 12 ticks, a slip takes 10.
        return MoveDurationInTimeScaledTicks() - 2;
    case MoveOperation::Type::None:
    case MoveOperation::Type::Move:
        break;
    }
    return MoveDurationInTimeScaledTicks();
}

EaseFunction MovementComponent::EaseFunctionForMoveOperation(const MoveOperation& operation) const {
    switch (operation.type) {
    case MoveOperation::Type::Recoil:
        return recoilEaseFunction;
    case MoveOperation::Type::Move:
        return moveEaseFunction;
    case MoveOperation::Type::None:
    case MoveOperation::Type::Slip:
        break;
    }
    // Slips run at an even speed, so that several in a row look like one movement instead of
    // slowing down at each tile.
    return EaseFunction::Linear;
}

// -- Taking a step from the queue

void MovementComponent::RunOperation(MoveOperationPtr operation) {
    // The new step is lost if the running one can be neither rushed nor cancelled for it.
    if (_currentMoveOperation && !EndCurrentOperationFor(*operation))
        return;
    // Drops the step if the end of the previous one has destroyed the entity, or turned it into floating ground.
    if (DestroyComponentExtensions::IsDestroyed(entity) || GroundComponentExtensions::IsGround(entity))
        return;
    // Only being thrown back counts towards dizziness; any other step from the queue ends the
    // series. Slips and hole passes that follow a step don't come through here, so they don't end
    // it.
    if (operation->type == MoveOperation::Type::Recoil && !operation->isBeingPushed)
        CountThrow();
    else
        ResetThrows();
    SetCurrentMoveOperation(std::move(operation));
    RunCurrentMoveOperation();
}

// Applies the same tests as EndCurrentOperationFor, so that a step isn't queued just to be
// dropped. They run again when the step leaves the queue, because the running step may have
// changed by then.
bool MovementComponent::ShouldQueueMoveOperation(const MoveOperation* operation) {
    if (!operation || DestroyComponentExtensions::IsDestroyed(entity))
        return false;
    return !_currentMoveOperation || (operation->ShouldRushCurrentMove() && ShouldRushCurrentMoveOperation()) ||
           ShouldCancelCurrentMoveOperation(*operation);
}

bool MovementComponent::ShouldRushCurrentMoveOperation() {
    // Prevents endless recursion: ShouldRush() calls this function for the entities that this one pushes, and they may
    // be pushing this one.
    if (_isTestingRush)
        return false;
    _isTestingRush = true;
    const bool shouldRush = ShouldRush(*entity);
    _isTestingRush = false;
    return shouldRush;
}

bool MovementComponent::EndCurrentOperationFor(const MoveOperation& operation) {
    if (operation.ShouldRushCurrentMove() && ShouldRushCurrentMoveOperation()) {
        RushCurrentOperation();
        return true;
    }
    if (!ShouldCancelCurrentMoveOperation(operation))
        return false;
    // Clears all steps after the cancellation, because its listeners may have queued or started another one.
    CancelCurrentOperation();
    ClearOperations();
    return true;
}

bool MovementComponent::ShouldCancelCurrentMoveOperation(const MoveOperation& operation) const {
    // Needs a running step, which both callers check first.
    return operation.ShouldCancelCurrentMove() && _currentMoveOperation->IsCancelable();
}

void MovementComponent::RushCurrentOperation() {
    if (!_currentMoveOperation || _isRushingPushed) // the flag avoids endless recursion if snowmen push each other
        return;
    // Finishes the steps of the pushed entities first, so that they reach their ends before this
    // one does.
    if (entity->pushComponent) {
        _isRushingPushed = true;
        for (const LivingEntity& pushed : entity->pushComponent->entitiesBeingPushed) {
            if (const LevelEntity* other = pushed.Get(); other && other->movementComponent)
                other->movementComponent->RushCurrentOperation();
        }
        _isRushingPushed = false;
    }
    // Finishes the step, unless rushing the pushed entities has destroyed this one.
    if (_currentMoveOperation && _currentMoveOperation->positionEaser) {
        _didRush = true;
        // Durations and advances are whole ticks, so the conversion loses nothing: after 4 of 12
        // ticks, this advances by 8.
        AdvanceCurrentMoveOperation(static_cast<int>(_currentMoveOperation->positionEaser->TicksUntilComplete()));
    }
}

// -- Starting a step

void MovementComponent::RunCurrentMoveOperation() {
    const MoveOperationPtr step = _currentMoveOperation;
    // Keeps a landing that was set beforehand. ContinueHoleOperation clears it, so that a new one
    // is projected from the exit of the hole.
    if (!step->projectedLanding)
        step->projectedLanding = entity->environment->moveLandingProjector->ProjectedLandingForMoveOperation(*step);
    if (ShouldRunMoveOperation(*step))
        BeginMoveOperation(*step);
    else
        CancelCurrentOperation();
}

bool MovementComponent::ShouldRunMoveOperation(const MoveOperation& operation) const {
    const GroundedComponent& grounded = *entity->groundedComponent;
    // A stuck entity can't leave by itself. Only a push frees it, and only if its grounding allows
    // that. Otherwise the caller cancels the step.
    return !grounded.isStuck || (grounded.CanUnstick() && operation.isBeingPushed);
}

void MovementComponent::BeginMoveOperation(MoveOperation& operation) {
    entity->groundedComponent->isStuck = false;
    MoveOperationWillStart(operation);

    const Vector2 start = entity->WorldCenter();
    const auto duration = static_cast<float>(operation.timeScaledTickDuration);
    // The end depends on the duration, because the ground there may move until the entity arrives.
    const Vector2 end = operation.ExpectedEndPosition(duration);
    operation.positionEaser.emplace(Vector3{start.x, start.y}, Vector3{end.x, end.y}, duration,
                                    EaseFunctionForMoveOperation(operation));
    operation.fromLanding = _currentLanding;
    // Must follow the creation of the easer, whose start it replaces with the centre of the
    // current ground. A recoil keeps the start given above.
    operation.UpdateStartPosition();

    // A recoil without a tile direction leaves the previous direction in place, where
    // DirectionThroughHole may need it.
    if (operation.tileDirection != Direction::None)
        direction = operation.tileDirection;
    PlayMoveSound(operation);
    MoveOperationDidStart(operation);
}

void MovementComponent::PlayMoveSound(const MoveOperation& operation) const {
    // A frozen entity makes this sound for any type of step, while the normal sound is played for
    // moves only.
    if (FreezableComponentExtensions::IsAnimationFrozen(entity))
        Cues::PlaySound(*entity, "freeze_move");
    else if (operation.type == MoveOperation::Type::Move)
        Cues::PlaySound(*entity, moveSound);
}

void MovementComponent::CountThrow() {
    ++_throwCount;
    _lastThrowTick = entity->environment->gameplayTick;
}

// After how many recoils in a row the entity is dizzy. The limit grows with each hole that the entity has passed: a
// long chain of holes doesn't stop the entity, but an endless ring does.
int MovementComponent::ThrowsUntilDizzy() const {
    // With up to 4 holes the limit is 12; with 5 it is 15. An entity in a ring adds no new holes
    // after the first round, so the count overtakes the limit.
    constexpr int MinThrows = 12;
    constexpr int ThrowsPerHole = 3;
    return std::max(MinThrows, ThrowsPerHole * static_cast<int>(_holesPassed.size()));
}

void MovementComponent::ResetThrows() {
    _throwCount = 0;
    _holesPassed.clear();
}

// Ends the dizziness. The player may wait in a hole for the next move. Any other entity would block the hole for good,
// so it tries again to leave, at either end.
void MovementComponent::RecoverFromDizziness() {
    constexpr int ThrowsPerAttempt = 4;
    // The last step must have an easer, because DirectionThroughHole may have to read the
    // direction of travel from it. A step that was cancelled before it began has none.
    const bool triesToLeaveHole =
        IsDizzy() && entity != entity->environment->localPlayer && lastMoveOperation->positionEaser &&
        GroundComponentExtensions::ContainsHole(MovementComponentExtensions::CurrentLandingEntity(entity));
    if (!triesToLeaveHole) {
        ResetThrows();
        return;
    }
    // Leaves room for four more throws: a limit of 12 gives a count of 8. If the entity stayed
    // dizzy, ContinueHoleOperation would lock the hole again at once.
    _throwCount = ThrowsUntilDizzy() - ThrowsPerAttempt;
    const MoveOperationPtr step = entity->environment->moveOperationFactory->MoveOperationForRecoilInDirection(
        *entity, DirectionThroughHole(*lastMoveOperation), nullptr);
    // Treats the hole that the entity sits in as the end of the new step, as if it had just
    // arrived there. ContinueHoleOperation can then send it on as usual.
    step->projectedLanding = _currentLanding;
    SetCurrentMoveOperation(step);
    ContinueHoleOperation(*step);
}

// -- Advancing and ending a step

void MovementComponent::AdvanceCurrentMoveOperation(int timeScaledTicks) {
    // Keeps the step alive for the methods below, which get a reference to it but may replace the
    // current step.
    const MoveOperationPtr step = _currentMoveOperation;
    step->Advance(timeScaledTicks);
    if (!step->positionEaser->IsComplete())
        return;

    switch (step->FindSequel()) {
    case MoveOperation::Sequel::Hole:
        ContinueHoleOperation(*step);
        break;
    case MoveOperation::Sequel::Slip:
        ContinueSlipOperation(*step);
        break;
    case MoveOperation::Sequel::None:
    case MoveOperation::Sequel::Portal: // the portal itself handles the arrival
        CompleteCurrentMoveOperation();
        break;
    }
}

// Continues the step at the other end of the hole. If there is no other end, the entity comes back out of this one.
void MovementComponent::ContinueHoleOperation(MoveOperation& operation) {
    MovementSystem& movementSystem = *entity->environment->movementSystem;
    LevelEntity* entrance = HoleExtensions::GetHoleEntity(operation.ProjectedLandingEntity());
    if (IsDizzy()) {
        // Completing the step first grounds the entity here, so that it stays in the hole.
        CompleteCurrentMoveOperation();
        // Locks the hole. Otherwise the next entity that enters the hole would throw this one out.
        movementSystem.LockHole(entrance, entity);
        return;
    }
    CountThrow();
    // Stores each entrance once. Otherwise the limit would grow by 3 with every pass while the
    // count grows by 1, and a ring would never make the entity dizzy.
    if (std::ranges::find(_holesPassed, entrance) == _holesPassed.end())
        _holesPassed.push_back(entrance);
    // Must come before the step is run again, because that replaces its starting landing with the
    // exit.
    movementSystem.UnlockHole(HoleExtensions::GetHoleEntity(operation.FromLandingEntity()));

    LevelEntity* exit = OtherEndOfHole(operation.ProjectedLandingEntity());
    // Must be found before the tile direction is overwritten below. If there is no exit, the
    // entity leaves in the opposite direction, so one that came in eastwards goes back west.
    Direction way = DirectionThroughHole(operation);
    if (!exit) {
        const std::string problem = "No way on through the hole for " + entity->Description();
        LogWarning(*this, problem);
        movementSystem.onHoleDidFail.Raise(problem);
        exit = operation.ProjectedLandingEntity();
        way = DirectionExtensions::Opposite(way);
    }
    // Makes the exit the place where the step starts again. The same step goes on, so its
    // onComplete is raised only once, at the final end, and not at each hole.
    SetCurrentLanding({exit->WorldCenter(), exit});
    operation.tileDirection = way;
    operation.projectedLanding.reset();
    RunCurrentMoveOperation();
}

// The direction in which the entity passes through the hole. A recoil may have no direction of its own, so earlier
// movement decides.
Direction MovementComponent::DirectionThroughHole(const MoveOperation& operation) const {
    // Without a direction of its own, a recoil reverses the last step: after a step to the east,
    // the entity passes through westwards. If that has no direction either, the actual travel
    // decides, and last of all the opposite of the movement direction.
    if (operation.tileDirection != Direction::None)
        return operation.tileDirection;
    if (lastMoveOperation && lastMoveOperation->tileDirection != Direction::None)
        return DirectionExtensions::Opposite(lastMoveOperation->tileDirection);
    const Direction travel = operation.positionEaser->Direction();
    return travel != Direction::None ? travel : DirectionExtensions::Opposite(direction);
}

void MovementComponent::ContinueSlipOperation(const MoveOperation& operation) {
    // Lands the entity on this tile before the slip begins, so that the slip starts from here. The
    // finished step can still be read afterwards, because the caller holds a pointer to it.
    CompleteCurrentMoveOperation();
    // A dizzy entity stays where it is, which ends an endless slide between recoils.
    if (IsDizzy()) {
        entity->environment->movementSystem->RemoveSlipSoundForEntity(*entity);
        return;
    }
    SetCurrentMoveOperation(
        entity->environment->moveOperationFactory->MoveOperationForSlipInDirection(*entity, operation.tileDirection));
    RunCurrentMoveOperation();
}

// Needs a projected landing. The entity is grounded and no longer has a current step when
// onComplete is raised, so listeners see it at rest and may give it a new step.
void MovementComponent::CompleteCurrentMoveOperation() {
    const MoveOperationPtr step = _currentMoveOperation;
    MoveOperationWillComplete(*step);
    SetCurrentLanding(*step->projectedLanding);
    lastMoveOperation = step;
    SetCurrentMoveOperation(nullptr);
    step->onComplete.Raise();
    MoveOperationDidComplete(*step);
}

void MovementComponent::CancelCurrentOperation() {
    const MoveOperationPtr step = _currentMoveOperation;
    if (!step)
        return;
    // Tells the grounding about an attempt to walk away while stuck. Recoils and slips don't count
    // as attempts.
    if (step->type == MoveOperation::Type::Move && entity->groundedComponent->isStuck) {
        const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
        entity->groundedComponent->OnStuckMoveOperation(*step,
                                                        GroundComponentExtensions::GetGroundedStickyEntity(ground));
    }
    // A cancelled step also becomes the last one, so it can decide the direction through a hole.
    // The landing doesn't change: the entity still belongs to the ground that it started from.
    lastMoveOperation = step;
    SetCurrentMoveOperation(nullptr);
    MoveOperationDidCancel(*step);
}

void MovementComponent::ClearOperations() {
    // Comes before the cancellation, so a step that listeners queue in response stays in the
    // queue. EndCurrentOperationFor cancels first and then calls this method to remove such steps,
    // too.
    queuedMoveOperation = nullptr;
    CancelCurrentOperation();
}

// -- Stages of a step

void MovementComponent::MoveOperationWillStart(MoveOperation& operation) {
    entity->environment->movementSystem->MoveOperationWillStart(*entity, operation);
}

// Listeners are told before the movement system. By then the step has its easer and its starting
// landing, so they can read both.
void MovementComponent::MoveOperationDidStart(MoveOperation& operation) {
    onMoveOperationWillStart.Raise(operation);
    entity->environment->movementSystem->MoveOperationDidStart(*entity, operation);
}

void MovementComponent::MoveOperationDidCancel(MoveOperation& operation) {
    onMoveOperationDidCancel.Raise(operation);
    entity->environment->movementSystem->MoveOperationDidCancel(*entity, operation);
}

// Runs while the step is still current and the entity still has its old landing. Only the movement
// system is told at this point.
void MovementComponent::MoveOperationWillComplete(MoveOperation& operation) {
    entity->environment->movementSystem->MoveOperationWillComplete(*entity, operation);
}

// Runs after onComplete, whose listeners may already have started another step, so it must use the
// step passed in and not the current one.
void MovementComponent::MoveOperationDidComplete(MoveOperation& operation) {
    onMoveOperationDidComplete.Raise(operation);
    entity->environment->movementSystem->MoveOperationDidComplete(*entity, operation);
}

} // namespace warren
