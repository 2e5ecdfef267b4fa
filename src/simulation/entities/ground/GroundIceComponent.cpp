/*
 * Marks the ground under the sheet as slippery while the sheet is in a level. The flag lives on
 * the GroundComponent of that ground and is set when the entity joins the environment, then
 * cleared when it is destroyed or about to leave. Thawing takes a separate path that doesn't touch
 * the flag.
 */
#include "simulation/entities/ground/GroundIceComponent.h"

#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

void GroundIceComponent::OnCreate() {
    // No handle is kept for either subscription, so nothing here ends them when the entity is
    // pooled.
    entity->freezableComponent->onIsAffectedChanged.AddForever([this](bool isFrozen, LevelEntity&) {
        if (!isFrozen)
            OnThaw();
    });
    entity->destroyComponent->onDidDestroy.AddForever([this](LevelEntity*, LevelEntity&) { SetGroundSlippery(false); });
}

void GroundIceComponent::OnEnvironmentDidAdd(LevelEnvironment&) {
    SetGroundSlippery(true);
}

void GroundIceComponent::OnEnvironmentWillRemove(LevelEnvironment&) {
    SetGroundSlippery(false);
}

void GroundIceComponent::SetGroundSlippery(bool isSlippery) {
    // The flag is assigned, not counted, so the last call wins if two sheets share a ground.
    if (const LevelEntity* ground = entity->groundedComponent->groundEntityToCenterTo)
        ground->groundComponent->isSlippery = isSlippery;
}

void GroundIceComponent::OnThaw() {
    entity->freezableComponent->skipUpdates = true; // otherwise the ice would freeze again by itself
    Cues::Tell(Cue::Kind::Tileset, *entity, entity->entityName);
    SpriteAnimationComponentExtensions::SetSpriteAnimation(*entity, "burn");
}

} // namespace warren
