/*
 * Takes an object from coming to rest where there is no ground to being pressed down and rising
 * again. ShouldBecomeGround() covers an object at rest and WillBeGround() one in mid-step;
 * BecomeGround() then makes it ground. After that, _isDepressed follows the load: a collision with
 * an entity about to land leads to Depress(), and the end of a contact to Lift() once nobody is
 * left.
 */
#include "simulation/entities/ground/FloatableComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

using namespace EntityAnimationExtensions;

const Record<FloatableComponent>& FloatableComponent::Settings() {
    static const Record<FloatableComponent> Fields = {
        Component::Settings(),
        {"activeThemes", &FloatableComponent::activeThemes},
        {"floatStartSound", &FloatableComponent::floatStartSound},
        {"depressSound", &FloatableComponent::depressSound},
        {"liftSound", &FloatableComponent::liftSound},
    };
    return Fields;
}

void FloatableComponent::OnCreate() {
    if (entity->collisionComponent)
        entity->collisionComponent->onCollisionEnter.AddForever([this](LevelEntity& other) { AttemptDepress(other); });
}

bool FloatableComponent::IsActiveTheme() const {
    // Without an environment there is no theme to compare, so the result is false. An empty
    // activeThemes list gives false in every theme.
    return entity->IsInEnvironment() &&
           std::ranges::find(activeThemes, entity->environment->GetTheme()) != activeThemes.end();
}

bool FloatableComponent::ShouldBecomeGround() const {
    return IsActiveTheme() && !entity->groundComponent->isGround &&
           !MovementComponentExtensions::CurrentMoveOperation(entity) &&
           !GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
}

// Needs a step in progress, which ShouldBecomeGround() rules out, so the two are never true
// together.
bool FloatableComponent::WillBeGround() const {
    return IsActiveTheme() && MovementComponentExtensions::CurrentMoveOperation(entity) &&
           !MovementComponentExtensions::ProjectedLandingEntity(entity);
}

void FloatableComponent::BecomeGround() {
    // Keeps a repeated call from playing the sound and spawning the particles again.
    if (entity->groundComponent->isGround)
        return;
    entity->groundComponent->BecomeGround();
    SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "float", true);
    Cues::Tell(Cue::Kind::Decal, *entity, "ripple");
    Cues::SpawnParticles(*entity, "FloatParticles");
    EasingComponentExtensions::QueueEaseIntoNearestCoordinate(*entity);
    Cues::PlaySound(*entity, floatStartSound);
}

void FloatableComponent::Depress() {
    // The flag isn't tested here, so a direct caller such as the land potion always gets the
    // animation and sound.
    _isDepressed = true;
    Cues::Tell(Cue::Kind::Decal, *entity, "ripple");
    SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "on");
    AddAnimation(*entity, AnimationTrack::Secondary, "on_idle", true);
    Cues::PlaySound(*entity, depressSound);
}

void FloatableComponent::Lift() {
    _isDepressed = false;
    Cues::Tell(Cue::Kind::Decal, *entity, "ripple");
    SetSkeletonAnimation(*entity, AnimationTrack::Secondary, "off");
    AddAnimation(*entity, AnimationTrack::Secondary, "float", true);
    Cues::PlaySound(*entity, liftSound);
}

void FloatableComponent::AttemptDepress(const LevelEntity& other) {
    // Comparing the projected landing leaves out entities that touch the object but are going to
    // land elsewhere.
    if (!_isDepressed && MovementComponentExtensions::ProjectedLandingEntity(&other) == entity)
        Depress();
}

void FloatableComponent::OnContact(CollisionPhase, LevelEntity& other) {
    if (other.groundedComponent)
        LiftIfEmpty();
}

void FloatableComponent::LiftIfEmpty() {
    // Relies on the leaving entity being off the list by now. With two entities on the object, the
    // first to leave changes nothing, and the second lets it rise.
    if (_isDepressed && entity->groundComponent->GroundedEntities().empty())
        Lift();
}

} // namespace warren
