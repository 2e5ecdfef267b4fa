#pragma once

#include "core/EaseFunction.h"
#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

class MovementComponent;

// Ice. What is frozen stands still, slides like a block when pushed, and can't be poisoned or charmed. It puts out what
// burns instead of freezing it.
class FreezableComponent : public EffectComponent {
public:
    FreezableComponent();

    static const Record<FreezableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.freezableComponent, this); }
    const Traits& GetTraits() const override;

    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;

    // Stops or goes on with everything the entity plays, and tells its character.
    void SetAnimationFrozen(bool isFrozen);

private:
    struct MoveComponentAttributes {
        int moveDurationInTicks = 0;
        int recoilDurationInTicks = 0;
        EaseFunction moveEaseFunction = EaseFunction::Linear;
        EaseFunction recoilEaseFunction = EaseFunction::Linear;
    };

    static MoveComponentAttributes MoveAttributesOf(const MovementComponent& movement);
    static void SetMoveAttributes(MovementComponent& movement, const MoveComponentAttributes& attributes);

    void Freeze();
    void Thaw();

    bool _isAnimationFrozen = false;
    MoveComponentAttributes _originalMoveComponentAttributes;
};

namespace FreezableComponentExtensions {

bool IsAnimationFrozen(const LevelEntity* entity);

} // namespace FreezableComponentExtensions

} // namespace warren
