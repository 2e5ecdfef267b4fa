#pragma once

#include "simulation/entities/movement/CharacterMovementComponent.h"

namespace warren {

class TrackEntry;

// Moves an enemy at the speed of its tile object. After being thrown back, the enemy attacks or pauses.
class EnemyMovementComponent final : public CharacterMovementComponent {
public:
    bool attacksOnRecoil = true;

    static const Record<EnemyMovementComponent>& Settings();

    void OnUnpooled() override;
    void OnFirstUnpooled() override;
    bool ShouldRushCurrentMoveOperation() override;

    int GetMoveDurationInTicks() const;

protected:
    bool ShouldRunMoveOperation(const MoveOperation& operation) const override;
    void MoveOperationDidComplete(MoveOperation& operation) override;

private:
    void OnAnimationStart(TrackEntry& entry) const;
    bool IsHeldByCharm(const LevelEntity& mover) const;
    bool ShouldHitBack(const LevelEntity& other) const;
};

} // namespace warren
