/*
 * Keeps the list of entities on a piece of ground and answers questions about them.
 * GroundedComponent changes the list through GroundEntity() and UngroundEntity(), which also
 * switch collisions between the pair off and on. Lookups such as EntityInLayer() and
 * ContainsHole() search the list for the first match. When the ground is destroyed, OnDidDestroy()
 * takes the entities off it and lets them fall where needed.
 */
#include "simulation/entities/ground/GroundComponent.h"

#include "engine/Record.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/PortalComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/OffGround.h"

#include <algorithm>

namespace warren {

const Record<GroundComponent>& GroundComponent::Settings() {
    static const Record<GroundComponent> Fields = {
        Component::Settings(),
        {"isGround", &GroundComponent::isGround},
        {"isSlippery", &GroundComponent::isSlippery},
        {"displaysGrassParticlesOnRun", &GroundComponent::displaysGrassParticlesOnRun},
        {"groundedEntityDisplayOffset", &GroundComponent::groundedEntityDisplayOffset},
    };
    return Fields;
}

void GroundComponent::OnCreate() {
    // BecomeGround() and melting ice change these flags during play, so the configured values are
    // saved for OnPool(). An object configured with isGround false that floated in one use thus
    // starts the next as no ground.
    _defaultIsGround = isGround;
    _defaultIsSlippery = isSlippery;
    if (entity->destroyComponent)
        entity->destroyComponent->onDidDestroy.AddForever([this](LevelEntity*, LevelEntity&) { OnDidDestroy(); });
}

void GroundComponent::OnPool() {
    _groundedEntities.clear();
    isGround = _defaultIsGround;
    isSlippery = _defaultIsSlippery;
}

LevelEntity* GroundComponent::GroundedObstacleOfType(ObstacleType type) const {
    return GetGroundedEntityPassingTest(
        [type](const LevelEntity& grounded) { return grounded.GetObstacleType() == type; });
}

bool GroundComponent::HasStaticGroundedEntity() const {
    return GetGroundedEntityPassingTest([](const LevelEntity& grounded) {
               return !MovementComponentExtensions::IsMovementComponentEnabled(&grounded);
           }) != nullptr;
}

LevelEntity* GroundComponent::EntityInLayer(TileLayer layer) const {
    return GetGroundedEntityPassingTest(
        [layer](const LevelEntity& grounded) { return grounded.tileObject->layer == layer; });
}

// Ordinary tiles give false here, although they are ground already.
bool GroundComponent::WillBeGround() const {
    return entity->floatableComponent && entity->floatableComponent->WillBeGround();
}

void GroundComponent::BecomeGround() {
    isGround = true;
    if (entity->flatnessComponent)
        entity->flatnessComponent->isFlat = true;
    if (entity->movementComponent) {
        // Ground must not step or seek ground of its own, so both components pause. An entity with
        // a movement component must also have a grounded component, which is used unchecked.
        entity->movementComponent->skipUpdates = true;
        entity->groundedComponent->skipUpdates = true;
    }
    // Raised last, so listeners find the flags and the paused components already in their new
    // state.
    onBecomeGround.Raise();
}

// Checks each entity again before it falls, because the fall of another one may have removed it.
void GroundComponent::OnDidDestroy() {
    if (!isGround)
        return;
    // Loops over a copy, because entities leave the list during the loop. With A, B and C on the
    // ground, if the fall of A removes B, the copy still holds B, but the search in the live list
    // fails and B is skipped.
    for (LevelEntity* grounded : std::vector(_groundedEntities)) {
        if (std::ranges::find(_groundedEntities, grounded) == _groundedEntities.end())
            continue;
        // The entity leaves this ground before the test that decides whether it falls. One without
        // a movement component is only taken off.
        grounded->groundedComponent->UngroundFrom(entity);
        if (MovementComponent* movement = grounded->movementComponent) {
            movement->LoseGroundOfCurrentLanding();
            if (OffGround::ShouldHandleOffGroundInteraction(*grounded))
                OffGround::HandleOffGroundInteraction(*grounded);
        }
    }
}

// While a level is being built, only the list is updated. CollisionSystem handles all collisions
// at the end of the set-up.
void GroundComponent::GroundEntity(LevelEntity& other) {
    // Grounding an entity twice keeps its single entry and its place in the order of arrival.
    if (std::ranges::find(_groundedEntities, &other) == _groundedEntities.end())
        _groundedEntities.push_back(&other);
    // The pair's collisions stay ignored while the entity stands here, until UngroundEntity()
    // listens for them again.
    if (entity->IsInEnvironment() && entity->environment->IsSetUpComplete())
        entity->environment->collisionSystem->IgnoreCollision(other.mainCollider, entity->mainCollider);
}

void GroundComponent::UngroundEntity(LevelEntity& other) {
    std::erase(_groundedEntities, &other);
    if (entity->IsInEnvironment() && entity->environment->IsSetUpComplete())
        entity->environment->collisionSystem->ListenForCollision(other.mainCollider, entity->mainCollider);
}

namespace GroundComponentExtensions {

GroundType GetGroundType(const LevelEntity* entity) {
    if (!entity || !entity->groundComponent || !entity->kind.IsGround())
        return GroundType::None;
    // The subtype is read as a ground type only after the kind has been tested as ground.
    return static_cast<GroundType>(entity->kind.subType);
}

bool IsGroundObject(const LevelEntity* entity) {
    return GetGroundType(entity) != GroundType::None;
}

bool IsGround(const LevelEntity* entity) {
    return entity && entity->groundComponent && entity->groundComponent->isGround;
}

bool ContainsHole(const LevelEntity* ground) {
    return ground && ground->groundComponent && ground->groundComponent->IsGroundForObstacle(ObstacleType::Hole);
}

bool ContainsStickyEntity(const LevelEntity* ground) {
    return GetGroundedStickyEntity(ground) != nullptr;
}

LevelEntity* GetGroundedStickyEntity(const LevelEntity* ground) {
    if (!ground || !ground->groundComponent)
        return nullptr;
    return ground->groundComponent->GetGroundedEntityPassingTest([](const LevelEntity& grounded) {
        // A destroyed entity can still be on the list, so the search passes over it and may find
        // another sticky one behind it.
        return grounded.stickyComponent && !DestroyComponentExtensions::IsDestroyed(&grounded);
    });
}

bool ContainsPortal(const LevelEntity* ground) {
    if (!ground || !ground->groundComponent)
        return false;
    // A wall portal takes precedence. If there is one and it is closed, the result is false, and a
    // ground portal isn't looked for.
    const LevelEntity* portal = ground->groundComponent->GroundedObstacleOfType(ObstacleType::PortalWall);
    if (!portal)
        portal = ground->groundComponent->GroundedObstacleOfType(ObstacleType::PortalGround);
    return portal && portal->portalComponent && portal->portalComponent->IsOpen();
}

bool ContainsActiveIcePit(const LevelEntity* ground) {
    if (!ground || !ground->groundComponent)
        return false;
    // Only the first pit on the list is examined, so a fire pit found first gives false.
    const LevelEntity* pit = ground->groundComponent->GroundedObstacleOfType(ObstacleType::ElementPit);
    return pit && pit->kind.elementalType == ElementalType::Ice && pit->toggleComponent && pit->toggleComponent->isOn;
}

bool IsMusicTile(const LevelEntity* entity) {
    // IsGround() comes first because it rules out null. A note on an object that isn't ground at
    // the moment doesn't count.
    return IsGround(entity) && entity->tileObject && entity->tileObject->musicNote;
}

} // namespace GroundComponentExtensions

} // namespace warren
