#pragma once

#include "core/EaseFunction.h"
#include "entities/destruction/EffectComponent.h"

namespace warren {

// Ice. What is frozen stands still, slides like a block when pushed, and can't be poisoned or charmed. It puts out what
// burns instead of freezing it.
class FreezableComponent : public EffectComponent {
public:
    bool freezesAnimation = true;

    static const Record<FreezableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override;
    void OnPool() override;
    const Traits& GetTraits() const override;

    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;

    // Stops or goes on with everything the entity plays, and tells its character.
    void SetAnimationFrozen(bool isFrozen);

private:
    // How the entity moves when it isn't frozen.
    struct MoveAttributes {
        int moveDurationInTicks = 0;
        int recoilDurationInTicks = 0;
        EaseFunction moveEaseFunction = EaseFunction::Linear;
        EaseFunction recoilEaseFunction = EaseFunction::Linear;
    };

    void Freeze();
    void Thaw();

    bool _isFrozen = false;
    bool _wasImmuneToPoison = false;
    bool _wasImmuneToCharm = false;
    MoveAttributes _originalMoveAttributes;
};

// A frozen enemy stops attacking.
class EnemyFreezableComponent final : public FreezableComponent {
public:
    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;
};

// Ice holds the fuse of a bomb.
class BombFreezableComponent final : public FreezableComponent {
public:
    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;
};

namespace FreezableComponentExtensions {

bool IsAnimationFrozen(const LevelEntity* entity);

} // namespace FreezableComponentExtensions

} // namespace warren
