/*
 * Registers the animation components by name in the given ComponentTypes.
 */
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/animation/OneOffComponent.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"

namespace warren {

void AddAnimationComponents(ComponentTypes& types) {
    types.Add<SkeletonAnimationComponent>("SkeletonAnimationComponent");
    types.Add<SpriteAnimationComponent>("SpriteAnimationComponent");
    // OneOffComponent itself isn't registered, because it only holds what this type and the next
    // one share.
    types.Add<OneOffAnimationComponent>("OneOffAnimationComponent");
    types.Add<OneOffParticleComponent>("OneOffParticleComponent");
}

} // namespace warren
