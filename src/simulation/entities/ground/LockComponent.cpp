/*
 * Checks each entity that starts to collide with the lock. It must pass the trigger's own test and
 * carry an inventory; then the key is looked up by name. If it is found, the trigger fires and the
 * item is used. No unlocked state is kept here, so whether a later collision counts is up to
 * ShouldTriggerByEntity.
 */
#include "simulation/entities/ground/LockComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"

namespace warren {

using namespace EntityAnimationExtensions;

const Record<LockComponent>& LockComponent::Settings() {
    static const Record<LockComponent> Fields = {
        Component::Settings(),
        {"key", &LockComponent::key},
        {"unlockSound", &LockComponent::unlockSound},
        {"lockedSound", &LockComponent::lockedSound},
    };
    return Fields;
}

void LockComponent::OnCreate() {
    entity->collisionComponent->onCollisionEnter.AddForever([this](LevelEntity& other) { AttemptUnlock(other); });
}

void LockComponent::AttemptUnlock(LevelEntity& other) {
    // Entities turned away here cause no sound or animation.
    if (!entity->triggerComponent->ShouldTriggerByEntity(other) || !other.itemInventoryComponent)
        return;
    ItemComponent* item = other.itemInventoryComponent->ItemWithName(key);
    if (!item) {
        // Plays at every failed attempt, even if the animation from the last one is still running.
        Cues::PlaySound(*entity, lockedSound);
        PlayNoKeyAnimation();
        return;
    }
    entity->triggerComponent->TriggerByEntity(other);
    other.itemInventoryComponent->UseItem(*item, entity->WorldCenter());
    Cues::PlaySound(*entity, unlockSound);
    SetSkeletonAnimation(*entity, AnimationTrack::Primary, "unlock");
}

// Doesn't restart the animation while it is playing.
void LockComponent::PlayNoKeyAnimation() const {
    constexpr std::string_view NoKey = "no_key";
    const auto playing = CurrentTrackEntry(*entity, AnimationTrack::Primary);
    // A finished animation can still be the current entry of the track, so comparing the name
    // alone would prevent a replay.
    if (!playing || playing->Name() != NoKey || playing->IsComplete())
        SetSkeletonAnimation(*entity, AnimationTrack::Primary, NoKey);
}

} // namespace warren
