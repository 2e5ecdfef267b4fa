/*
 * Flips a switch and passes the change on to the machines linked to it. SwitchByEntity does the
 * whole job: it changes the state, queues a toggle for the linked entities, points out broken
 * machines, and starts the animation with its countdown. SyncedUpdate only runs that countdown
 * down, after which the switch is idle again.
 */
#include "simulation/entities/machines/SwitchComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

using LinkableComponentExtensions::HasLinkedEntity;
using LinkableComponentExtensions::IsLinkedTo;

const Record<SwitchComponent>& SwitchComponent::Settings() {
    static const Record<SwitchComponent> Fields = {
        Component::Settings(),
        {"onAnimationDurationInTicks", &SwitchComponent::onAnimationDurationInTicks},
        {"offAnimationDurationInTicks", &SwitchComponent::offAnimationDurationInTicks},
        {"switchOnSound", &SwitchComponent::switchOnSound},
        {"switchOffSound", &SwitchComponent::switchOffSound},
        {"turnOffOnDestroy", &SwitchComponent::turnOffOnDestroy},
    };
    return Fields;
}

void SwitchComponent::OnPool() {
    isOn = false;
    switcher = nullptr;
    timeScaledTicksUntilAnimationComplete = 0;
}

void SwitchComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (timeScaledTicksUntilAnimationComplete > 0)
        timeScaledTicksUntilAnimationComplete -= timeScaledTicks;
}

// Compares the links that the level defines with those that still exist. A switch that was never
// linked to anything is therefore not spent, and in build mode none is.
bool SwitchComponent::IsSpent() const {
    return entity->IsInEnvironment() && !entity->environment->isBuildMode &&
           !entity->tileObject->linkedObjectIds.empty() && !HasLinkedEntity(entity);
}

// Shows which linked machines are broken. Otherwise players who try the switch again would think
// that the game ignores them.
void SwitchComponent::ShowBrokenMachines() const {
    for (const std::string& id : entity->tileObject->linkedObjectIds) {
        const LevelEntity* driven = entity->environment->EntityWithObjectId(id);
        // The machine still exists in the level, but its link to this switch is gone.
        if (driven && !IsLinkedTo(entity, driven))
            Cues::SpawnParticles(*driven, "SpentParticles");
    }
    if (IsSpent()) {
        Cues::SpawnParticles(*entity, "SpentParticles");
        Cues::PlaySound(*entity, "machine_spent");
    }
}

void SwitchComponent::SwitchByEntity(LevelEntity* other) {
    // Changed first, because the sound, the duration and the animation below depend on the new
    // state.
    isOn = !isOn;
    switcher = other;
    Cues::PlaySound(*entity, isOn ? switchOnSound : switchOffSound);
    for (const LevelEntity* linked : entity->linkableComponent->LinkedEntities()) {
        // A linked entity without a ToggleComponent is queued as well; one that has it can refuse.
        if (!linked->toggleComponent || linked->toggleComponent->ShouldToggleByEntity(*entity))
            entity->environment->toggleSystem->QueueToggle(*linked, *entity);
    }
    // Gives no hint when the switch was used by nobody or by itself.
    if (other && other != entity)
        ShowBrokenMachines();

    // The default of 8 gives 16 time-scaled ticks. At 3 per update the countdown ends at -2 after
    // six updates, which is why IsIdle also accepts negative values.
    timeScaledTicksUntilAnimationComplete = 2 * (isOn ? onAnimationDurationInTicks : offAnimationDurationInTicks);
    // The switch was idle until the countdown was set, so it has to be woken for its updates.
    Wake();
    const std::string_view animation = isOn ? "on" : "off";
    if (EntityAnimationExtensions::HasSkeleton(*entity))
        EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, animation);
    else
        SpriteAnimationComponentExtensions::SetSpriteAnimation(*entity, animation);
}

std::string SwitchComponent::StateDescription() const {
    return std::string(isOn ? "isOn: True" : "isOn: False") +
           ", ticksUntilAnimationComplete: " + std::to_string(timeScaledTicksUntilAnimationComplete);
}

} // namespace warren
