/*
 * Creates a saw from a template when the rod is added to an environment, keeps it at the tip of
 * the rod and removes it together with the rod. The saw borrows the rod's rotation component and
 * points back to this component, so that its own update can call UpdateSawPosition(). Creating the
 * saw can fail, so the code that uses sawEntity later checks it for null.
 */
#include "simulation/entities/enemies/RotatingSawComponent.h"

#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/SawComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/GroundedDelegateComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

const Record<RotatingSawComponent>& RotatingSawComponent::Settings() {
    static const Record<RotatingSawComponent> Fields = {
        Component::Settings(),
        {"sawTemplate", &RotatingSawComponent::sawTemplate},
        {"rodLength", &RotatingSawComponent::rodLength},
    };
    return Fields;
}

void RotatingSawComponent::OnEnvironmentDidAdd(LevelEnvironment& environment) {
    sawEntity = CreateSawEntity(environment);
    if (!sawEntity)
        return;
    environment.AddLevelEntity(*sawEntity);

    // The rod holds the saw, so the saw must not belong to the ground that happens to be under it.
    sawEntity->groundedComponent->UngroundFrom(sawEntity->groundedComponent->groundEntityToCenterTo);
}

void RotatingSawComponent::OnEnvironmentSetUpComplete() {
    if (sawEntity)
        entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, sawEntity->mainCollider);
}

void RotatingSawComponent::OnEnvironmentWillRemove(LevelEnvironment& environment) {
    // The field is cleared before the removal starts, so sawEntity is already null while the saw
    // is being removed, and a second call does nothing.
    if (LevelEntity* saw = std::exchange(sawEntity, nullptr))
        environment.RemoveEntity(*saw);
}

// The saw's id is derived from that of the rod, so that it is the same whenever the level is built.
LevelEntity* RotatingSawComponent::CreateSawEntity(LevelEnvironment& environment) {
    const TileObjectPtr tileObject = LocalBuilderItemManager::GetTileObject(sawTemplate);
    if (!tileObject)
        return nullptr;
    tileObject->id = entity->Id() + "-saw";
    tileObject->startCoordinate = SawStartCoordinate();
    tileObject->startFeatureMask = entity->tileObject->startFeatureMask;

    LevelEntity* saw = environment.entityPool->UnpoolEntity(tileObject, &environment);
    if (!saw)
        return nullptr;
    // The saw shares this component instead of having its own, so both read the same angle.
    // SawComponent::OnPool() drops the pointer only if rotatingSaw is set, so the two assignments
    // belong together.
    saw->rotationalMovementComponent = entity->rotationalMovementComponent;
    saw->sawComponent->rotatingSaw = this;
    saw->groundedDelegateComponent->groundedDelegate = entity;
    // Places the saw by the start rotation of the level data. UpdateSawPosition() uses the current
    // rotation instead.
    saw->positionTracker->UpdatePosition(DesiredSawPosition(entity->tileObject->StartRotation()));
    return saw;
}

void RotatingSawComponent::UpdateSawPosition() {
    if (sawEntity)
        sawEntity->positionTracker->UpdatePosition(DesiredSawPosition(entity->rotationalMovementComponent->Rotation()));
}

Coordinate RotatingSawComponent::SawStartCoordinate() const {
    return entity->tileObject->startCoordinate.CoordinateInDirection(entity->StartDirection());
}

Vector2 RotatingSawComponent::LocalRodTipPosition(float rotation) const {
    // Rotate() turns counterclockwise for positive angles, while `rotation` is clockwise, hence
    // the minus sign. With a rodLength of 1 and a rotation of 90, (0, 1) becomes (1, 0), so the
    // tip is east of the rod.
    return VectorExtensions::Rotate({0, rodLength}, -rotation);
}

Vector2 RotatingSawComponent::DesiredSawPosition(float rotation) const {
    return entity->WorldCenter() + LocalRodTipPosition(rotation);
}

} // namespace warren
