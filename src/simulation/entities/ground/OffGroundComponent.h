#pragma once

#include "level/TileObjectKind.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Water or lava. Such an entity is created where another one falls off the ground.
class OffGroundComponent : public EntityComponent {
public:
    std::string splashParticlesTemplate;
    std::string splashSound;

    static const Record<OffGroundComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.offGroundComponent, this); }

    void SpawnSplashParticles();
};

// Both functions accept null.
namespace OffGroundComponentExtensions {

OffGroundType GetOffGroundType(const LevelEntity* entity);
bool IsOffGroundObject(const LevelEntity* entity);

} // namespace OffGroundComponentExtensions

} // namespace warren
