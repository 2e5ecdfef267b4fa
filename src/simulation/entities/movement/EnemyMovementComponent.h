#pragma once

#include "simulation/entities/movement/CharacterMovementComponent.h"

namespace warren {

class TrackEntry;

// Enemies are slow, by the speed of their tile object, and hit back or rest after they were thrown back.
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
