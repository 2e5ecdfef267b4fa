#pragma once

#include "core/TypedEvents.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/movement/MoveOperation.h"

#include <optional>
#include <string>

namespace warren {

// Moves an entity from tile to tile. It holds one step that waits and one that runs; a step that is queued during a
// tick is admitted at the entity's next update, where it rushes or cancels the running one, or is dropped.
class MovementComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    EaseFunction moveEaseFunction = EaseFunction::Linear;
    EaseFunction recoilEaseFunction = EaseFunction::Linear;
    std::string moveSound;

    int moveDurationInTicks = 4;
    int recoilDurationInTicks = 4;
    int stuckDurationInTicks = 4; // of the struggle on sticky ground
    int MoveDurationInTimeScaledTicks() const { return moveDurationInTicks * 2; }
    int RecoilDurationInTimeScaledTicks() const { return recoilDurationInTicks * 2; }
    int StuckDurationInTimeScaledTicks() const { return stuckDurationInTicks * 2; }

    // Others may replace or clear it at any time.
    MoveOperationPtr queuedMoveOperation;

    // The one that completed or was cancelled last.
    MoveOperationPtr lastMoveOperation;

    // Of the last step that had one; after a recoil, the way back to what it recoiled from.
    Direction direction = Direction::None;

    MoveOperationEvent onMoveOperationWillStart;
    MoveOperationEvent onMoveOperationDidCancel;
    MoveOperationEvent onMoveOperationDidComplete;

    // Its listeners leave when the entity returns to its pool.
    DirectionEvent onFacingDirectionChanged;

    static const Record<MovementComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.movementComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    int32_t StateHash() const override;
    std::string StateDescription() const override;

    const MoveOperationPtr& CurrentMoveOperation() const { return _currentMoveOperation; }
    // Neither begins the step nor cancels the one before.
    void SetCurrentMoveOperation(MoveOperationPtr operation);

    Direction FacingDirection() const { return _facingDirection; }
    void SetFacingDirection(Direction facing);
    void TurnAround();

    // Where the entity stands, or stood when the running step began.
    const std::optional<MoveLanding>& CurrentLanding() const { return _currentLanding; }
    // Also grounds the entity there.
    void SetCurrentLanding(MoveLanding landing);
    // The ground under the entity is ground no more; it stays where it is.
    void LoseGroundOfCurrentLanding();

    // Whether the step would be admitted now.
    bool ShouldQueueMoveOperation(const MoveOperation* operation);
    virtual bool ShouldRushCurrentMoveOperation();

    // Finishes the running step, and first those of the entities that it pushes.
    void RushCurrentOperation();
    void CancelCurrentOperation();
    // Drops the waiting step and cancels the running one.
    void ClearOperations();

    virtual bool IsMoving() const;
    virtual int DurationInTimeScaledTicksForMoveType(MoveOperation::Type type) const;

    // Asked after each step: whether there is nothing under the entity, and what becomes of it then.
    bool ShouldHandleOffGroundInteraction() const;
    void HandleOffGroundInteraction();

    // Whether what holds the entity lets it take the step.
    virtual bool ShouldRunMoveOperation(const MoveOperation& operation) const;

protected:
    // The phases of a step, in this order. Each base also tells the movement system.
    virtual void MoveOperationWillStart(MoveOperation& operation);
    virtual void MoveOperationDidStart(MoveOperation& operation);
    virtual void MoveOperationDidCancel(MoveOperation& operation);
    virtual void MoveOperationWillComplete(MoveOperation& operation);
    virtual void MoveOperationDidComplete(MoveOperation& operation);

private:
    void RunOperation(MoveOperationPtr operation);
    void RunCurrentMoveOperation();
    void BeginMoveOperation(MoveOperation& operation);
    EaseFunction EaseFunctionForMoveOperation(const MoveOperation& operation) const;
    void PlayMoveSound(const MoveOperation& operation) const;

    void AdvanceCurrentMoveOperation(int timeScaledTicks);
    void ContinueHoleOperation(MoveOperation& operation);
    Direction DirectionThroughHole(const MoveOperation& operation) const;
    void ContinueSlipOperation(const MoveOperation& operation);
    void CompleteCurrentMoveOperation();

    bool MakeWayFor(const MoveOperation& operation);
    bool ShouldCancelCurrentMoveOperation(const MoveOperation& operation) const;
    void ProjectAgainIfOffGround(MoveOperation& operation) const;
    bool IsLandingTaken(const LevelEntity* landing) const;
    bool IsPushingAway(const LevelEntity& other) const;
    bool ShouldRushPushedEntities() const;

    void Sink(LevelEntity& offGround);

    MoveOperationPtr _currentMoveOperation;
    std::optional<MoveLanding> _currentLanding;
    Direction _facingDirection = Direction::None;
    bool _didRush = false;
};

// What others ask of an entity that may be missing or unable to move: then the answer is null, false, or a zero vector.
namespace MovementComponentExtensions {

// Both give the queued step, or null when the one that waits already keeps its place.
//
// The other entity is who causes the move, often the entity itself. What somebody else has queued is not replaced.
MoveOperation* QueueMoveByEntity(LevelEntity& self, Direction direction, LevelEntity* other);
// Thrown back by the other entity; replaces whatever waits, except that a recoil keeps its direction. What can't be
// thrown back keeps what waits: it may be the player's way out.
MoveOperation* QueueRecoilByEntity(LevelEntity& self, LevelEntity& other);

// The direction in which an entity starts, when it can't move.
Direction CurrentDirection(const LevelEntity& entity);
Direction FacingDirection(const LevelEntity& entity);

MoveOperation* CurrentMoveOperation(const LevelEntity* entity);
MoveOperation* QueuedMoveOperation(const LevelEntity* entity);
bool IsRecoiling(const LevelEntity* entity);
bool IsSlipping(const LevelEntity* entity);

bool IsMovingInHole(const LevelEntity* entity);
bool IsMovingOutHole(const LevelEntity* entity);
bool IsMovingInOrOutHole(const LevelEntity* entity);
bool IsMovingInPortal(const LevelEntity* entity);
bool IsMovingOutPortal(const LevelEntity* entity);
bool IsMovingInOrOutPortal(const LevelEntity* entity);

// What the entity stands on; while it moves, what it comes from.
LevelEntity* CurrentLandingEntity(const LevelEntity* entity);
Vector2 CurrentLandingPosition(const LevelEntity* entity);

// Of the running step. Without one there is no entity, and the position is where the entity is.
LevelEntity* ProjectedLandingEntity(const LevelEntity* entity);
LevelEntity* FromLandingEntity(const LevelEntity* entity);
Vector2 ProjectedLandingPosition(const LevelEntity* entity);

bool IsMovementComponentEnabled(const LevelEntity* entity);

} // namespace MovementComponentExtensions

} // namespace warren
