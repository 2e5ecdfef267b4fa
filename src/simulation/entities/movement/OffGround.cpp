/*
 * Decides whether an entity has lost its footing, and what becomes of it then. Rescue comes first:
 * the entity turns into ground or uses a land potion, and keeps its steps. Otherwise its steps are
 * cleared and an off-ground entity is added at its tile, which acts as the cause of its
 * destruction. Sinking splits that destruction in two, with the second half waiting until the
 * entity has vanished.
 */
#include "simulation/entities/movement/OffGround.h"

#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/FloatableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

// The entity counts as destroyed immediately, but leaves the level only after it has sunk.
void Sink(LevelEntity& entity, LevelEntity& offGround) {
    // Marked before the listeners are told, so that they already see the entity as destroyed.
    // ShouldHandleOffGroundInteraction also returns false from here on, so the entity isn't
    // handled again while it sinks.
    if (entity.destroyComponent) {
        entity.destroyComponent->isDestroyed = true;
        entity.destroyComponent->Wake();
        entity.destroyComponent->onWillDestroy.Raise(&offGround, entity);
    }
    entity.environment->destroySystem->EntityWillDestroy(offGround, entity);

    entity.sinkableComponent->skipUpdates = false;
    // Runs when the sinking ends. Both entities are captured by reference and must still exist by
    // then.
    entity.sinkableComponent->SinkAndVanish([&entity, &offGround] {
        if (entity.destroyComponent)
            entity.destroyComponent->onDidDestroy.Raise(&offGround, entity);
        entity.environment->destroySystem->EntityDidDestroy(offGround, entity);
    });
}

} // namespace

bool OffGround::ShouldHandleOffGroundInteraction(const LevelEntity& entity) {
    if (DestroyComponentExtensions::IsDestroyed(&entity))
        return false;
    // Ground that is already destroyed no longer carries anything, even if it is still found here.
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(&entity, false);
    if (ground && !DestroyComponentExtensions::IsDestroyed(ground))
        return false;
    // What is ground itself, such as something that floats, needs no ground below.
    return !GroundComponentExtensions::IsGround(&entity);
}

void OffGround::HandleOffGroundInteraction(LevelEntity& entity) {
    if (entity.floatableComponent && entity.floatableComponent->ShouldBecomeGround()) {
        entity.floatableComponent->BecomeGround();
        return;
    }
    if (entity.characterComponent && entity.characterComponent->CanUseLandPotion()) {
        entity.characterComponent->UseLandPotionAtPosition(entity.WorldCenter());
        return;
    }

    // From here on the entity is lost, so no running or queued step may carry it further. It must
    // have a movement component.
    entity.movementComponent->ClearOperations();
    LevelEntity* offGround = entity.environment->AddLevelEntity(entity.environment->entityPool->OffGroundEntityName(),
                                                                LevelEnvironment::CoordinateAt(entity.WorldCenter()));
    if (!offGround)
        return;
    Cues::Tell(Cue::Kind::Decal, entity, "ripple");
    // Sinking takes precedence over plain destruction. An entity that can do neither stays in the
    // level.
    if (SinkableComponentExtensions::ShouldSink(&entity))
        Sink(entity, *offGround);
    else if (entity.destroyComponent)
        entity.destroyComponent->DestroyByEntity(*offGround);
}

} // namespace warren
