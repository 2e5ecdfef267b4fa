/*
 * Watches the moves of the whole level and reacts to those that land on or leave the ground under
 * this hole. Before such a move starts, its duration is replaced; once it has started, sound,
 * particles and a note follow; just before it completes, an entering entity is announced through
 * onEntityEntered. The subscriptions last from OnUnpooled to OnPool. Moves are matched by
 * comparing ground entities, so a hole without ground reacts to none.
 */
#include "simulation/entities/ground/HoleComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/MusicNotes.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

const Record<HoleComponent>& HoleComponent::Settings() {
    static const Record<HoleComponent> Fields = {
        Component::Settings(),
        {"inSound", &HoleComponent::inSound},
        {"outSound", &HoleComponent::outSound},
        {"inParticlesTemplate", &HoleComponent::inParticlesTemplate},
        {"outParticlesTemplate", &HoleComponent::outParticlesTemplate},
        {"entityDisplayOffset", &HoleComponent::entityDisplayOffset},
    };
    return Fields;
}

void HoleComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // Outside a level there is no MovementSystem to listen to.
    if (!entity->IsInEnvironment())
        return;
    MovementSystem& movementSystem = *entity->environment->movementSystem;
    _willStart = movementSystem.onMoveOperationWillStart.Add(
        [this](LevelEntity&, MoveOperation& operation) { MoveOperationWillStart(operation); });
    _didStart = movementSystem.onMoveOperationDidStart.Add(
        [this](LevelEntity&, MoveOperation& operation) { MoveOperationDidStart(operation); });
    _willComplete =
        movementSystem.onMoveOperationWillComplete.Add([this](LevelEntity& mover, MoveOperation& operation) {
            if (IsEnteringHole(operation)) {
                // Emptied before the event is raised, so that a move queued by a listener
                // survives.
                mover.movementComponent->queuedMoveOperation = nullptr;
                onEntityEntered.Raise(mover);
            }
        });
}

void HoleComponent::OnPool() {
    _willStart.End();
    _didStart.End();
    _willComplete.End();
}

bool HoleComponent::IsEnteringHole(const MoveOperation& operation) const {
    const LevelEntity* ground = entity->groundedComponent->groundEntityToCenterTo;
    return ground && operation.ProjectedLandingEntity() == ground;
}

bool HoleComponent::IsExitingHole(const MoveOperation& operation) const {
    const LevelEntity* ground = entity->groundedComponent->groundEntityToCenterTo;
    // A move that starts and lands on this ground counts as entering, so no move is both. For a
    // hole on ground A, B to A and A to A enter, while A to B exits.
    return ground && operation.ProjectedLandingEntity() != ground && operation.FromLandingEntity() == ground;
}

void HoleComponent::MoveOperationWillStart(MoveOperation& operation) const {
    constexpr int DurationInTimeScaledTicks = 8;
    // Both directions get the same duration, whatever the mover's own speed.
    if (IsEnteringHole(operation) || IsExitingHole(operation))
        operation.timeScaledTickDuration = DurationInTimeScaledTicks;
}

void HoleComponent::MoveOperationDidStart(const MoveOperation& operation) const {
    const bool isEntering = IsEnteringHole(operation);
    if (!isEntering && !IsExitingHole(operation))
        return;
    Cues::PlaySound(*entity, isEntering ? inSound : outSound);
    Cues::SpawnParticles(*entity, isEntering ? inParticlesTemplate : outParticlesTemplate);
    // The ground can't be null here, because both checks above fail without one.
    MusicNotes::PlayNoteIfNeeded(entity->groundedComponent->groundEntityToCenterTo);
}

namespace HoleExtensions {

LevelEntity* GetHoleEntity(const LevelEntity* ground) {
    return ground && ground->groundComponent ? ground->groundComponent->GroundedObstacleOfType(ObstacleType::Hole)
                                             : nullptr;
}

} // namespace HoleExtensions

} // namespace warren
