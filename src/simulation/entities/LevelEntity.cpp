/*
 * Ties the components of one level object together: OnCreate() collects them, and the other
 * methods ask them about movement or pass switching, vulnerability and hashing on to them. A slot
 * such as `movementComponent` is null if the entity has no such part, so the methods check it
 * before use. Position always comes from WorldCenter(), and direction from MovingDirection(), on
 * which the checks for moving towards and away are built. Methods that read `tileObject` or
 * `environment` need an entity that is out of its pool.
 */
#include "simulation/entities/LevelEntity.h"

#include "core/TypeName.h"
#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "engine/Reproducible.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

#include <algorithm>
#include <initializer_list>

namespace warren {

using namespace PositionalMovementComponentExtensions;

const Record<LevelEntity>& LevelEntity::Settings() {
    static const Record<LevelEntity> Fields = {
        Component::Settings(),
        {"ignoreToggleRotation", &LevelEntity::ignoreToggleRotation},
    };
    return Fields;
}

// LevelEntity is the first component of its object, so `entity` and the slots are set before OnCreate() of the other
// components.
void LevelEntity::OnCreate() {
    // If no kind is found for the name, `kind` keeps its default value.
    if (const auto found = LocalBuilderItemManager::FindKind(entityName))
        kind = *found;

    components = Owner().GetComponentsInChildren<EntityComponent>(true);
    for (EntityComponent* component : components) {
        component->entity = this;
        // Components of child objects are linked and listed as well, but only those on the
        // entity's own object take slots here.
        if (&component->Owner() == &Owner())
            component->TakeSlots(*this);
        if (ComponentCast<ISyncedUpdatable>(*component))
            syncedUpdatableComponents.push_back(component);
        if (auto* collider = ComponentCast<ColliderComponent>(*component))
            colliders.push_back(collider);
    }

    poolableComponents = components;
    // The sort is stable, so components of equal priority stay in the order of the hierarchy.
    // Priorities 1, 0, 1 for A, B, C give B, A, C.
    std::stable_sort(
        poolableComponents.begin(), poolableComponents.end(),
        [](const EntityComponent* a, const EntityComponent* b) { return a->PoolPriority() < b->PoolPriority(); });
}

const std::string& LevelEntity::Id() const {
    // A static string, because the method returns a reference, which must stay valid when there is
    // no tile object.
    static const std::string None;
    return tileObject ? tileObject->id : None;
}

float LevelEntity::DistanceTo(Vector2 position) const {
    return VectorExtensions::DistanceTo(WorldCenter(), position, 3);
}

Direction LevelEntity::DirectionTowards(Vector2 position) const {
    return DirectionExtensions::DirectionTowards(WorldCenter(), position);
}

// Clears what the previous life left behind. `tileObject` must be set before this runs, because a
// character that may not rotate gets its start direction here.
void LevelEntity::OnUnpooled() {
    EntityComponent::OnUnpooled();
    isMoving = false;
    hasBeenLinked = false;
    if (characterComponent && !characterComponent->allowRotation)
        tileObject->SetStartDirection(Direction::South);
}

void LevelEntity::SyncedUpdate(int, int) {
    // This also rules out missing ground: IsCentred() is true without ground, so the pointer used
    // below isn't null.
    if (IsCentred())
        return;
    positionTracker->UpdatePosition(GroundedComponentExtensions::GroundEntityToCenterTo(this, false)->WorldCenter());
    if (pistonComponent)
        pistonComponent->UpdatePaddlePosition();
}

// Whether the entity is at the centre of its ground, or has no ground.
bool LevelEntity::IsCentred() const {
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(this, false);
    return !ground || VectorExtensions::EqualsWithTolerance(WorldCenter(), ground->WorldCenter(), 2);
}

// Stops the updates if neither the entity nor its ground can move. Floating ground can, because rivers carry it.
bool LevelEntity::ShouldStopUpdates() {
    // An entity that can't be grounded has nothing to follow. One that has a `groundedComponent`
    // but no ground at the moment keeps its updates, because the result below is then false.
    if (!groundedComponent)
        return true;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(this, false);
    return !movementComponent && ground && !ground->floatableComponent && !HasPositionalMovement(ground);
}

// The first source that applies wins, so the order matters: the entity's own step, easing into
// position, movement between waypoints, the piston's paddle, and last the tracked translation. An
// entity that takes a step while its waypoints carry it reports the direction of the step.
Direction LevelEntity::MovingDirection() const {
    const MoveOperation* step = MovementComponentExtensions::CurrentMoveOperation(this);
    if (step && step->positionEaser && movementComponent->IsMoving())
        return step->positionEaser->Direction();
    if (EasingComponentExtensions::IsEasingIntoPosition(this))
        return easingComponent->EaseDirection();
    if (HasActivePositionalMovement(this))
        return positionalMovementComponent->CurrentDirection();
    if (pistonComponent && pistonComponent->paddlePositioner)
        return pistonComponent->paddlePositioner->Direction();
    return positionTracker->TranslationDirection();
}

bool LevelEntity::IsMovingTowards(const LevelEntity& other) const {
    const LevelEntity* landing = MovementComponentExtensions::ProjectedLandingEntity(&other);
    // Two entities about to land on the same entity count as moving towards each other, whatever
    // their directions. The null check keeps two entities without a landing from matching.
    if (landing && landing == MovementComponentExtensions::ProjectedLandingEntity(this))
        return true;
    return IsMovingTowards(other.WorldCenter());
}

bool LevelEntity::IsMovingTowards(Vector2 position) const {
    const Direction direction = MovingDirection();
    // Without the check for None, an entity at rest would match whenever DirectionTowards() gives
    // None too.
    return direction != Direction::None && direction == DirectionTowards(position);
}

// Looks at directions only, not at landings as IsMovingTowards() does. If the other entity is to
// the west, moving east is moving away, but moving north isn't.
bool LevelEntity::IsMovingAwayFrom(const LevelEntity& other) const {
    const Direction direction = MovingDirection();
    return direction != Direction::None && direction == DirectionExtensions::Opposite(DirectionTowards(other));
}

// Pistons and tracked translation don't count here, so `isMoving` can be false while
// MovingDirection() still gives a direction.
void LevelEntity::UpdateIsMoving() {
    isMoving = (movementComponent && movementComponent->IsMoving()) || HasActivePositionalMovement(this) ||
               EasingComponentExtensions::IsEasingIntoPosition(this);
}

// A valid positional movement decides alone. The start feature of the tile object counts only
// without one.
bool LevelEntity::BeginsInOffState() const {
    const PositionalMovement* movement = GetPositionalMovement(this);
    if (movement && movement->IsValid())
        return !movement->StartsOff();
    return tileObject->HasStartFeature(StartFeature::OffState);
}

// Solid ground that can't move is reused in the next round, except if something was linked
// to it: a switch may have toggled it.
bool LevelEntity::ShouldResetOnEnvironmentReset() const {
    return GroundComponentExtensions::GetGroundType(this) != GroundType::Solid || HasPositionalMovement(this) ||
           hasBeenLinked;
}

// Sets `skipUpdates` on the parts that exist. `movementComponent` is among them, so the entity's
// own movement is affected too, not just the ways to destroy it.
void LevelEntity::SetVulnerable(bool isVulnerable) {
    const std::initializer_list<ISyncedUpdatable*> parts = {
        destroyComponent,  poisonableComponent, freezableComponent,
        burnableComponent, charmableComponent,  movementComponent,
    };
    for (ISyncedUpdatable* part : parts) {
        if (part)
            part->skipUpdates = !isVulnerable;
    }
}

// An entity with a `movementComponent` gets the ground as its landing, others are grounded
// directly. With neither component, nothing happens.
void LevelEntity::Reposition(Coordinate coordinate) {
    LevelEntity* ground = environment->GroundEntityAtStartCoordinate(coordinate);
    if (movementComponent)
        movementComponent->SetCurrentLanding({ground->WorldCenter(), ground});
    else if (groundedComponent)
        groundedComponent->GroundTo(ground);
}

// Movement and rotation are each flipped from their own present state. If the movement is paused
// while the entity rotates, one call starts the movement and stops the rotation.
void LevelEntity::ToggleScriptedMovement() {
    if (environment->isBuildMode)
        return;
    if (positionalMovementComponent && HasPositionalMovement(this)) {
        if (positionalMovementComponent->IsPaused())
            positionalMovementComponent->StartMovementTowardsNextWaypoint();
        else
            positionalMovementComponent->Pause();
    }
    if (rotationalMovementComponent && !ignoreToggleRotation) {
        if (rotationalMovementComponent->IsRotating())
            rotationalMovementComponent->StopRotation();
        else
            rotationalMovementComponent->StartRotation();
    }
}

void LevelEntity::OnEnvironmentSpawnComplete(LevelEnvironment&) {
    // The checks that a part is at rest are needed because ToggleScriptedMovement() would stop a
    // running one. At most one of the two calls happens: with a valid movement, the first needs
    // StartsOff() to be true and the second needs it to be false; without one, the second doesn't
    // apply.
    if (StartsOn() && rotationalMovementComponent && !rotationalMovementComponent->IsRotating())
        ToggleScriptedMovement();
    const PositionalMovement* movement = GetPositionalMovement(this);
    if (movement && movement->IsValid() && !movement->StartsOff() && positionalMovementComponent &&
        positionalMovementComponent->IsPaused())
        ToggleScriptedMovement();
}

int32_t LevelEntity::StateHash() const {
    int32_t hash = StringHash(Id());
    // XOR makes the result independent of the order of the components: 5 ^ 1 ^ 2 and 5 ^ 2 ^ 1
    // both give 6.
    ForEach<IStateHashable>([&hash](const IStateHashable& part) { hash ^= part.StateHash(); });
    return hash;
}

std::string LevelEntity::StateDescription() const {
    std::string description = "[" + std::to_string(StateHash()) + "] " + Description() + "\n";
    // Visits the same parts as StateHash(), so comparing two descriptions shows which part made
    // the hashes differ.
    ForEach<IStateHashable>([&description](const IStateHashable& part) {
        description += "\t[" + TypeName(part) + "] " + part.StateDescription() + "\n";
    });
    return description;
}

bool PrecedesByCoordinate(const LevelEntity& a, const LevelEntity& b) {
    if (PrecedesByCoordinate(*a.tileObject, *b.tileObject))
        return true;
    // Reached when `a` doesn't come first. If `b` doesn't either, the coordinates are equal and
    // the ids decide. Both entities need a tile object.
    return !PrecedesByCoordinate(*b.tileObject, *a.tileObject) && a.Id() < b.Id();
}

} // namespace warren
