#pragma once

namespace warren {

class AttackComponent;
class BurnableComponent;
class CharacterComponent;
class CharmableComponent;
class ColliderComponent;
class CollisionComponent;
class ContainableComponent;
class ContainerComponent;
class CooldownComponent;
class CrownComponent;
class DestroyComponent;
class EasingComponent;
class ElementPitComponent;
class ExplosionComponent;
class FlatnessComponent;
class FloatableComponent;
class FollowComponent;
class FollowCostComponent;
class FreeMovementComponent;
class FreezableComponent;
class GroundComponent;
class GroundedComponent;
class GroundedDelegateComponent;
class HoleComponent;
class ItemComponent;
class ItemInventoryComponent;
class LinkableComponent;
class MoveAnimationComponent;
class MovementComponent;
class OffGroundComponent;
class PaddleComponent;
class PistonComponent;
class PlateCollisionComponent;
class PoisonableComponent;
class PortalComponent;
class PositionTracker;
class PositionalMovementComponent;
class ProjectileComponent;
class ProjectileShooterComponent;
class PushComponent;
class RiverCollisionComponent;
class RotationalMovementComponent;
class SawComponent;
class SinkableComponent;
class SkeletonAnimationComponent;
class SpriteAnimationComponent;
class StickyComponent;
class SwitchComponent;
class ToggleComponent;
class ToggleEngineComponent;
class TriggerComponent;
class WallShieldComponent;

// Where the components of an entity are found without a search. Most are null in most entities, and whoever asks must
// bear it; every entity has a positionTracker and an easingComponent.
struct ComponentSlots {
    // Place and movement
    PositionTracker* positionTracker = nullptr;
    EasingComponent* easingComponent = nullptr;
    MovementComponent* movementComponent = nullptr;
    MoveAnimationComponent* moveAnimationComponent = nullptr;
    PositionalMovementComponent* positionalMovementComponent = nullptr;
    RotationalMovementComponent* rotationalMovementComponent = nullptr;
    FreeMovementComponent* freeMovementComponent = nullptr;
    CooldownComponent* cooldownComponent = nullptr;

    // Collisions
    ColliderComponent* mainCollider = nullptr;
    CollisionComponent* collisionComponent = nullptr;
    PlateCollisionComponent* plateCollisionComponent = nullptr;
    RiverCollisionComponent* riverCollisionComponent = nullptr;
    PushComponent* pushComponent = nullptr;

    // Ground
    GroundComponent* groundComponent = nullptr;
    OffGroundComponent* offGroundComponent = nullptr;
    GroundedComponent* groundedComponent = nullptr;
    GroundedDelegateComponent* groundedDelegateComponent = nullptr;
    FlatnessComponent* flatnessComponent = nullptr;
    FloatableComponent* floatableComponent = nullptr;
    SinkableComponent* sinkableComponent = nullptr;
    StickyComponent* stickyComponent = nullptr;

    // Characters
    CharacterComponent* characterComponent = nullptr;
    AttackComponent* attackComponent = nullptr;
    FollowComponent* followComponent = nullptr;
    FollowCostComponent* followCostComponent = nullptr;
    ProjectileShooterComponent* projectileShooterComponent = nullptr;

    // Items
    ItemComponent* itemComponent = nullptr;
    ItemInventoryComponent* itemInventoryComponent = nullptr;
    CrownComponent* crownComponent = nullptr;
    ContainerComponent* containerComponent = nullptr;
    ContainableComponent* containableComponent = nullptr;

    // Effects and destruction
    BurnableComponent* burnableComponent = nullptr;
    FreezableComponent* freezableComponent = nullptr;
    CharmableComponent* charmableComponent = nullptr;
    PoisonableComponent* poisonableComponent = nullptr;
    DestroyComponent* destroyComponent = nullptr;
    ExplosionComponent* explosionComponent = nullptr;

    // Switches
    TriggerComponent* triggerComponent = nullptr;
    ToggleComponent* toggleComponent = nullptr;
    ToggleEngineComponent* toggleEngineComponent = nullptr;
    SwitchComponent* switchComponent = nullptr;
    LinkableComponent* linkableComponent = nullptr;

    // Particular obstacles
    HoleComponent* holeComponent = nullptr;
    PortalComponent* portalComponent = nullptr;
    SawComponent* sawComponent = nullptr;
    PistonComponent* pistonComponent = nullptr;
    PaddleComponent* paddleComponent = nullptr;
    ProjectileComponent* projectileComponent = nullptr;
    WallShieldComponent* wallShieldComponent = nullptr;
    ElementPitComponent* elementPitComponent = nullptr;

    // Animation
    SkeletonAnimationComponent* skeletonAnimationComponent = nullptr;
    SpriteAnimationComponent* spriteAnimationComponent = nullptr;
};

} // namespace warren
