#pragma once

#include "core/TypedEvents.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/movement/MoveOperation.h"
#include "simulation/entities/movement/MovementComponentExtensions.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// Moves an entity from tile to tile. This is the way of a step, from the key to the tile:
//
// 1. Somebody queues it: a player, an enemy, who pushes, or what throws the entity back. There is room for one.
// 2. The entity's next update admits it. A running step is rushed to its end if it would end in peace (RushRule), or is
//    cancelled; else the new one is dropped.
// 3. MoveLandingProjector foretells the ground on which it ends. What holds the entity, as a web does, may refuse it.
// 4. It begins: an ease from the ground under the entity to that landing, over the ticks of its type.
// 5. Each update moves the entity along, and both ends with their grounds, but never farther than a diagonal tile.
// 6. At its end it goes on by itself, through a hole or on ice (MoveOperation::Sequel), or the entity has landed.
// 7. Who stands on nothing floats, or goes under (OffGround).
//
// MovementSystem hears of every phase and tells everybody else. Collisions are found when all have moved: whoever must
// turn back gets a recoil, which begins with his next update.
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

    // Walls, crates and holes can throw whoever is between them to and fro for ever. Many throws in a row, without a
    // rest or a step of his own, make him dizzy: he goes back to the ground that he came from last, whatever he meets
    // on the way, and rests there, even in the mouth of a hole. Nothing throws him again before he has come round.
    bool IsDizzy() const { return _throwCount >= ThrowsUntilDizzy(); }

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
    static constexpr int TicksToComeRound = 32;

    void RunOperation(MoveOperationPtr operation);
    bool MakeWayFor(const MoveOperation& operation);
    bool ShouldCancelCurrentMoveOperation(const MoveOperation& operation) const;

    void RunCurrentMoveOperation();
    void BeginMoveOperation(MoveOperation& operation);
    EaseFunction EaseFunctionForMoveOperation(const MoveOperation& operation) const;
    void PlayMoveSound(const MoveOperation& operation) const;

    void CountThrow();
    int ThrowsUntilDizzy() const;
    void ForgetThrows();
    void ComeRound();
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
    int _throwCount = 0; // a way through a hole is one, too
    int _lastThrowTick = 0;
    std::vector<const LevelEntity*> _holesPassed;
};

} // namespace warren
