#pragma once

#include "core/Easer.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Walks to any position, ignoring the grid and the rules of the level. Used by the guide that shows a hint.
class FreeMovementComponent final : public EntityComponent {
public:
    EaseFunction easeFunction = EaseFunction::QuadraticOut;
    std::string moveSound;

    static const Record<FreeMovementComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.freeMovementComponent, this); }
    void OnPool() override;
    void FixedUpdate() override;

    void MoveTo(Vector2 position);

private:
    VectorEaser _walk;
};

} // namespace warren
