/*
 * Keeps a shield's collision and animation in line with its toggle, and answers which shield
 * protects an entity. While a shield is out of the pool it is counted in its environment, and it
 * listens to the destructions there to show a hit when it has destroyed something.
 * GetCurrentShield reads that count first and searches only if it isn't zero. The search accepts
 * only shields that are on.
 */
#include "simulation/entities/ground/WallShieldComponent.h"

#include "engine/Record.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

namespace warren {

using namespace EntityAnimationExtensions;

const Record<WallShieldComponent>& WallShieldComponent::Settings() {
    static const Record<WallShieldComponent> Fields = {
        Component::Settings(),
        {"hitSound", &WallShieldComponent::hitSound},
        {"throughSound", &WallShieldComponent::throughSound},
    };
    return Fields;
}

void WallShieldComponent::OnCreate() {
    entity->toggleComponent->onToggleChanged.AddForever([this](bool isOn, LevelEntity*) { ShowOnOff(isOn); });
}

void WallShieldComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // Counts the shield whether it is on or off. OnPool tests the same condition, so that each
    // increment is matched by one decrement.
    if (entity->environment)
        ++entity->environment->wallShieldCount;
    // The toggle event reports only changes, so the first state is shown here.
    ShowOnOff(entity->StartsOn());
    if (!entity->IsInEnvironment())
        return;
    _destructions =
        entity->environment->destroySystem->onEntityDidDestroy.Add([this](LevelEntity* destroyer, LevelEntity&) {
            // The event also reports entities destroyed by others; only those destroyed by this
            // shield count as hits.
            if (destroyer == entity)
                AnimateHit();
        });
}

void WallShieldComponent::OnPool() {
    if (entity->environment)
        --entity->environment->wallShieldCount;
    _destructions.End();
}

bool WallShieldComponent::IsOn() const {
    return entity->toggleComponent->isOn;
}

void WallShieldComponent::AnimateHit() const {
    // The hit has its own track, so the on, off and idle animations run on under it.
    SetSkeletonAnimation(*entity, AnimationTrack::Blink, "hit");
    Cues::PlaySound(*entity, hitSound);
}

void WallShieldComponent::ShowOnOff(bool isOn) {
    entity->collisionComponent->isSolid = isOn;
    SetSkeletonAnimation(*entity, AnimationTrack::Secondary, isOn ? "on" : "off");
    if (isOn)
        AddAnimation(*entity, AnimationTrack::Secondary, "idle", true);
}

namespace ShieldComponentExtensions {

namespace {

bool IsActiveShield(const LevelEntity* entity) {
    return entity && entity->wallShieldComponent && entity->wallShieldComponent->IsOn();
}

LevelEntity* ShieldOverGround(const LevelEnvironment& environment, Vector2 position) {
    const LevelEntity* ground = environment.GroundEntityAtPosition(position);
    LevelEntity* shield = ground ? ground->groundComponent->EntityInLayer(TileLayer::Top) : nullptr;
    return IsActiveShield(shield) ? shield : nullptr;
}

LevelEntity* ShieldAround(const LevelEntity& entity) {
    constexpr float Reach = 0.5f;
    const auto protects = [&entity](const LevelEntity* other) {
        // A shield 0.5 away still protects, one 0.6 away doesn't. If several are near enough, the
        // first one found is returned, not the nearest.
        return IsActiveShield(other) && entity.DistanceTo(*other) <= Reach;
    };
    std::vector<LevelEntity*> near;
    CollisionComponentExtensions::FindEntitiesInContact(&entity, near);
    auto shield = std::ranges::find_if(near, protects);
    // Falls back to the entities at its center. The second search must renew the iterator, because
    // the assignment to near invalidates the old one.
    if (shield == near.end()) {
        near = entity.environment->EntitiesAtPosition(entity.WorldCenter());
        shield = std::ranges::find_if(near, protects);
    }
    return shield == near.end() ? nullptr : *shield;
}

} // namespace

// An entity at rest is protected by the shield over its ground. A moving entity is protected only while it touches a
// shield. A projectile at rest may also touch the shield over neighbouring ground.
LevelEntity* GetCurrentShield(const LevelEntity* entity) {
    if (!entity || !entity->IsInEnvironment() || entity->environment->wallShieldCount == 0)
        return nullptr;
    if (!entity->isMoving) {
        LevelEntity* shield = ShieldOverGround(*entity->environment, entity->WorldCenter());
        // For anything but a projectile, the answer is final here, even if it is null.
        if (shield || !entity->projectileComponent)
            return shield;
    }
    return ShieldAround(*entity);
}

bool IsShielded(const LevelEntity* entity) {
    return GetCurrentShield(entity) != nullptr;
}

} // namespace ShieldComponentExtensions

} // namespace warren
