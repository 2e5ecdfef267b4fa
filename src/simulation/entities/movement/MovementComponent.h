#pragma once

#include "core/TypedEvents.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/movement/MoveOperation.h"
#include "simulation/entities/movement/MovementComponentExtensions.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// Moves an entity from tile to tile, one step at a time. A step waits in `queuedMoveOperation` until the next update,
// which starts it. Each further update moves the entity, until it has landed. The README of `entities` explains the
// stages of a step. MovementSystem is notified of each stage, and informs the rest of the level.
class MovementComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    EaseFunction moveEaseFunction = EaseFunction::Linear;
    EaseFunction recoilEaseFunction = EaseFunction::Linear;
    std::string moveSound;

    int moveDurationInTicks = 4;
    int recoilDurationInTicks = 4;
    int stuckDurationInTicks = 4; // duration of the struggle on sticky ground
    int MoveDurationInTimeScaledTicks() const { return moveDurationInTicks * 2; }
    int RecoilDurationInTimeScaledTicks() const { return recoilDurationInTicks * 2; }
    int StuckDurationInTimeScaledTicks() const { return stuckDurationInTicks * 2; }

    // The step that waits for the next update. Other code may replace or clear it at any time.
    MoveOperationPtr queuedMoveOperation;

    // The step that was completed or cancelled last.
    MoveOperationPtr lastMoveOperation;

    // Direction of the last step that had a direction. After a recoil, it points to what threw the entity back.
    Direction direction = Direction::None;

    MoveOperationEvent onMoveOperationWillStart;
    MoveOperationEvent onMoveOperationDidCancel;
    MoveOperationEvent onMoveOperationDidComplete;

    // All listeners are removed when the entity returns to its pool.
    DirectionEvent onFacingDirectionChanged;

    static const Record<MovementComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.movementComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    int32_t StateHash() const override;
    std::string StateDescription() const override;

    const MoveOperationPtr& CurrentMoveOperation() const { return _currentMoveOperation; }
    // Only sets the pointer: neither starts the step nor cancels the previous one.
    void SetCurrentMoveOperation(MoveOperationPtr operation);

    Direction FacingDirection() const { return _facingDirection; }
    void SetFacingDirection(Direction facing);
    void TurnAround();

    // Where the entity stands. During a step, where the step began.
    const std::optional<MoveLanding>& CurrentLanding() const { return _currentLanding; }
    // Sets the landing. Also moves the entity from its previous ground to the ground of the landing.
    void SetCurrentLanding(MoveLanding landing);
    // Call this when the ground under the entity is gone. The entity keeps its position.
    void LoseGroundOfCurrentLanding();

    // Whether the step could start now: either none is running, or the running one can be finished early or cancelled.
    bool ShouldQueueMoveOperation(const MoveOperation* operation);
    virtual bool ShouldRushCurrentMoveOperation();

    // Finishes the running step immediately. First finishes the steps of all entities that this one pushes.
    void RushCurrentOperation();
    void CancelCurrentOperation();
    // Drops the queued step and cancels the running one.
    void ClearOperations();

    virtual bool IsMoving() const;
    virtual int DurationInTimeScaledTicksForMoveType(MoveOperation::Type type) const;

    // An entity could bounce between walls, crates and holes forever. After many recoils in a row, without a pause or a
    // step of its own, it is "dizzy": it returns to the ground that it came from last, even if that is a hole, and
    // rests there. Nothing throws it back until it has recovered.
    bool IsDizzy() const { return _throwCount >= ThrowsUntilDizzy(); }

    // Whether the entity can take the step. For example, it can't while a web holds it.
    virtual bool ShouldRunMoveOperation(const MoveOperation& operation) const;

protected:
    // Called in this order during a step. The base class also notifies the movement system.
    virtual void MoveOperationWillStart(MoveOperation& operation);
    virtual void MoveOperationDidStart(MoveOperation& operation);
    virtual void MoveOperationDidCancel(MoveOperation& operation);
    virtual void MoveOperationWillComplete(MoveOperation& operation);
    virtual void MoveOperationDidComplete(MoveOperation& operation);

private:
    static constexpr int TicksToRecover = 32;

    void RunOperation(MoveOperationPtr operation);
    bool EndCurrentOperationFor(const MoveOperation& operation);
    bool ShouldCancelCurrentMoveOperation(const MoveOperation& operation) const;

    void RunCurrentMoveOperation();
    void BeginMoveOperation(MoveOperation& operation);
    EaseFunction EaseFunctionForMoveOperation(const MoveOperation& operation) const;
    void PlayMoveSound(const MoveOperation& operation) const;

    void CountThrow();
    int ThrowsUntilDizzy() const;
    void ResetThrows();
    void RecoverFromDizziness();
    void AdvanceCurrentMoveOperation(int timeScaledTicks);
    void ContinueHoleOperation(MoveOperation& operation);
    Direction DirectionThroughHole(const MoveOperation& operation) const;
    void ContinueSlipOperation(const MoveOperation& operation);
    void CompleteCurrentMoveOperation();

    MoveOperationPtr _currentMoveOperation;
    std::optional<MoveLanding> _currentLanding;
    Direction _facingDirection = Direction::None;
    bool _didRush = false;
    bool _isTestingRush = false;
    bool _isRushingPushed = false;
    int _throwCount = 0; // recoils in a row; passing through a hole counts as one
    int _lastThrowTick = 0;
    std::vector<const LevelEntity*> _holesPassed;
};

} // namespace warren
