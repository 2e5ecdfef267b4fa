/*
 * Gives each entity a fixed set of pointers, one for each component class that other code often
 * needs. They start as null and are filled when the components of an entity run their TakeSlots()
 * overrides, which call EntityComponent::Take(). The first component to take a slot keeps it: with
 * three colliders on an entity, mainCollider is the one whose TakeSlots() ran first, and the other
 * two change nothing. Writing "class" before each type declares it in this namespace, so this
 * header includes no component header, but code that uses a component through its slot must
 * include the header of its class.
 */
#pragma once

namespace warren {

// Direct pointers to the components of an entity, so that no search is needed. Only positionTracker and easingComponent
// are always set; check the others for null.
struct ComponentSlots {
    // Position and movement
    class PositionTracker* positionTracker = nullptr;
    class EasingComponent* easingComponent = nullptr;
    // A null test on a slot such as this one takes the place of a search by class: null means that
    // no component of the entity has taken it.
    class MovementComponent* movementComponent = nullptr;
    class MoveAnimationComponent* moveAnimationComponent = nullptr;
    class PositionalMovementComponent* positionalMovementComponent = nullptr;
    class RotationalMovementComponent* rotationalMovementComponent = nullptr;
    class FreeMovementComponent* freeMovementComponent = nullptr;
    class CooldownComponent* cooldownComponent = nullptr;

    // Collisions
    class ColliderComponent* mainCollider = nullptr;
    class CollisionComponent* collisionComponent = nullptr;
    class PlateCollisionComponent* plateCollisionComponent = nullptr;
    class RiverCollisionComponent* riverCollisionComponent = nullptr;
    class PushComponent* pushComponent = nullptr;

    // Ground
    class GroundComponent* groundComponent = nullptr;
    class OffGroundComponent* offGroundComponent = nullptr;
    class GroundedComponent* groundedComponent = nullptr;
    class GroundedDelegateComponent* groundedDelegateComponent = nullptr;
    class FlatnessComponent* flatnessComponent = nullptr;
    class FloatableComponent* floatableComponent = nullptr;
    class SinkableComponent* sinkableComponent = nullptr;
    class StickyComponent* stickyComponent = nullptr;

    // Characters
    class CharacterComponent* characterComponent = nullptr;
    class AttackComponent* attackComponent = nullptr;
    class FollowComponent* followComponent = nullptr;
    class FollowCostComponent* followCostComponent = nullptr;
    class ProjectileShooterComponent* projectileShooterComponent = nullptr;

    // Items
    class ItemComponent* itemComponent = nullptr;
    class ItemInventoryComponent* itemInventoryComponent = nullptr;
    class CrownComponent* crownComponent = nullptr;
    class ContainerComponent* containerComponent = nullptr;
    class ContainableComponent* containableComponent = nullptr;

    // Effects and destruction
    class BurnableComponent* burnableComponent = nullptr;
    class FreezableComponent* freezableComponent = nullptr;
    class CharmableComponent* charmableComponent = nullptr;
    class PoisonableComponent* poisonableComponent = nullptr;
    class DestroyComponent* destroyComponent = nullptr;
    class ExplosionComponent* explosionComponent = nullptr;

    // Switches
    class TriggerComponent* triggerComponent = nullptr;
    class ToggleComponent* toggleComponent = nullptr;
    class ToggleEngineComponent* toggleEngineComponent = nullptr;
    class SwitchComponent* switchComponent = nullptr;
    class LinkableComponent* linkableComponent = nullptr;

    // Special obstacles
    class HoleComponent* holeComponent = nullptr;
    class PortalComponent* portalComponent = nullptr;
    class SawComponent* sawComponent = nullptr;
    class PistonComponent* pistonComponent = nullptr;
    class PaddleComponent* paddleComponent = nullptr;
    class ProjectileComponent* projectileComponent = nullptr;
    class WallShieldComponent* wallShieldComponent = nullptr;
    class ElementPitComponent* elementPitComponent = nullptr;

    // Animation
    class SkeletonAnimationComponent* skeletonAnimationComponent = nullptr;
    // A new slot needs both its null default here and a TakeSlots() override in the component's
    // class. With the default alone the code compiles, but the slot stays null.
    class SpriteAnimationComponent* spriteAnimationComponent = nullptr;
};

} // namespace warren
