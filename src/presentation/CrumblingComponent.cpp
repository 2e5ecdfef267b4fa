/*
 * Answers two questions for its base class: which particle effect suits the ground, and whether it
 * should be emitted now.
 */
#include "presentation/CrumblingComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {

std::string_view CrumblingComponent::EffectName() const {
    return Entity().groundComponent->isSlippery ? "CrumblingIceParticles" : "CrumblingParticles";
}

bool CrumblingComponent::ShouldEmit() const {
    constexpr float OneHop = 1.1f;
    // Outside an environment there is no player to measure from; the null pointer then makes the
    // result false.
    const LevelEntity* rabbit = Entity().IsInEnvironment() ? Entity().environment->localPlayer : nullptr;
    return rabbit && rabbit->DistanceTo(Entity()) < OneHop && !DestroyComponentExtensions::IsDestroyed(&Entity());
}

} // namespace warren
