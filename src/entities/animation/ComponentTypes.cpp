/*
 * Adds the animation components to a table of types that the caller owns. The names are plain
 * strings, so renaming a class leaves its name in the table unchanged.
 */
#include "entities/EntityComponentTypes.h"
#include "entities/animation/OneOffComponent.h"
#include "entities/animation/SkeletonAnimationComponent.h"
#include "entities/animation/SpriteAnimationComponent.h"

namespace warren {

void AddAnimationComponents(ComponentTypes& types) {
    types.Add<SkeletonAnimationComponent>("SkeletonAnimationComponent");
    types.Add<SpriteAnimationComponent>("SpriteAnimationComponent");
    types.Add<OneOffAnimationComponent>("OneOffAnimationComponent");
    types.Add<OneOffParticleComponent>("OneOffParticleComponent");
}

} // namespace warren
