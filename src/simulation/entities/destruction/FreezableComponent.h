#pragma once

#include "core/EaseFunction.h"
#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

class MovementComponent;

// The ice effect. A frozen entity stands still, slides like a block when it is pushed, and can't be poisoned or
// charmed. Ice doesn't freeze a burning entity, but puts out the fire.
class FreezableComponent : public EffectComponent {
public:
    FreezableComponent();

    static const Record<FreezableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.freezableComponent, this); }
    const Traits& GetTraits() const override;

    void AffectByEntity(LevelEntity& other) override;
    void Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) override;

    // Pauses or continues all animations of the entity, and sets the status of the character.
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
