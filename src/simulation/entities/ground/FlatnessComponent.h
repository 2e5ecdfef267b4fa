#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Whether the entity lies flat on the ground, so that projectiles and attacks pass over it.
class FlatnessComponent : public EntityComponent {
public:
    bool isFlat = true;

    static const Record<FlatnessComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.flatnessComponent, this); }
    void OnCreate() override { _defaultIsFlat = isFlat; }
    void OnPool() override { isFlat = _defaultIsFlat; }

private:
    bool _defaultIsFlat = true;
};

namespace FlatnessComponentExtensions {

bool IsFlat(const LevelEntity* entity);

} // namespace FlatnessComponentExtensions

} // namespace warren
