/*
 * Cracks a ground tile after its first trigger and takes it away in two steps. An untriggered tile
 * skips its updates; the trigger switches them on and starts the sound and the animation, and
 * TriggerDidUpdate() then compares the time since the trigger with two thresholds. Break() ends
 * the tile's role as ground, and CompleteBreak() later reports its destruction to the destroy
 * system. Each step has a flag, so it runs once per use of the pooled object.
 */
#include "simulation/entities/machines/BreakableGroundTriggerComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

const Record<BreakableGroundTriggerComponent>& BreakableGroundTriggerComponent::Settings() {
    static const Record<BreakableGroundTriggerComponent> Fields = {
        Component::Settings(),
        {"breakEventTick", &BreakableGroundTriggerComponent::breakEventTick},
        {"breakAnimationDurationInTicks", &BreakableGroundTriggerComponent::breakAnimationDurationInTicks},
        {"breakSound", &BreakableGroundTriggerComponent::breakSound},
    };
    return Fields;
}

void BreakableGroundTriggerComponent::OnPool() {
    TriggerComponent::OnPool();
    _isBroken = false;
    _isGone = false;
}

void BreakableGroundTriggerComponent::OnUnpooled() {
    TriggerComponent::OnUnpooled();
    // Nothing happens before the trigger, so the tile sleeps until TriggerByEntity() wakes it.
    skipUpdates = true;
}

bool BreakableGroundTriggerComponent::ShouldTriggerByEntity(const LevelEntity& other) const {
    if (isTriggered)
        return false;
    // An explosion triggers the ground without standing on it; other entities must be grounded to
    // this very tile.
    return other.GetObstacleType() == ObstacleType::Explosion ||
           GroundedComponentExtensions::GroundEntityToCenterTo(&other, false) == entity;
}

void BreakableGroundTriggerComponent::TriggerByEntity(LevelEntity& other) {
    TriggerComponent::TriggerByEntity(other);
    skipUpdates = false;
    Cues::PlaySound(*entity, breakSound);
    const bool isIce = GroundComponentExtensions::GetGroundType(entity) == GroundType::BreakableIce;
    SpriteAnimationComponentExtensions::SetSpriteAnimation(*entity, isIce ? "break_ice" : "break");
}

void BreakableGroundTriggerComponent::TriggerDidUpdate() {
    if (entity->environment->gameState->HasEnded())
        return;
    // Thresholds are doubled because they are compared with time-scaled ticks: the default
    // breakEventTick of 31 is reached at 62, and the animation length of 43 at 86.
    if (!_isBroken && timeScaledTicksSinceTrigger >= 2 * breakEventTick)
        Break();
    if (!_isGone && timeScaledTicksSinceTrigger >= 2 * breakAnimationDurationInTicks)
        CompleteBreak();
}

// Destroys the ground, but leaves its removal to CompleteBreak(). The destruction disables all components of the
// ground. This component is enabled again to finish the animation.
void BreakableGroundTriggerComponent::Break() {
    _isBroken = true;
    entity->destroyComponent->DestroyWithoutRemoval(*triggerer);
    skipUpdates = false;
    entity->groundComponent->OnDidDestroy();
    // The tile stops being ground here, while its animation still has to finish.
    entity->groundComponent->isGround = false;
}

void BreakableGroundTriggerComponent::CompleteBreak() {
    _isGone = true;
    entity->environment->destroySystem->EntityDidDestroy(*triggerer, *entity);
}

} // namespace warren
