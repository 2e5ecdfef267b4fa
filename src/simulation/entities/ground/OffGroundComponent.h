#pragma once

#include "level/TileObjectKind.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Water or lava, placed where something has gone off ground.
class OffGroundComponent : public EntityComponent {
public:
    std::string splashParticlesTemplate;
    std::string splashSound;

    static const Record<OffGroundComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.offGroundComponent, this); }

    void SpawnSplashParticles();
};

// Both bear null.
namespace OffGroundComponentExtensions {

OffGroundType GetOffGroundType(const LevelEntity* entity);
bool IsOffGroundObject(const LevelEntity* entity);

} // namespace OffGroundComponentExtensions

} // namespace warren
