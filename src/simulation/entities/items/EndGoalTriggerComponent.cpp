/*
 * Ends the round when an accepted entity touches the goal, and turns that entity's recoil into a
 * celebration. A contact passes through ShouldTriggerByEntity() to TriggerByEntity(), which
 * subscribes to starting moves before it ends the round. Celebrate() then edits the recoil before
 * it starts. The subscription lasts until the goal is pooled.
 */
#include "simulation/entities/items/EndGoalTriggerComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

constexpr int CelebrationInTimeScaledTicks = 40;

} // namespace

const Record<EndGoalTriggerComponent>& EndGoalTriggerComponent::Settings() {
    static const Record<EndGoalTriggerComponent> Fields = {
        LockTriggerComponent::Settings(),
        {"winSound", &EndGoalTriggerComponent::winSound},
    };
    return Fields;
}

void EndGoalTriggerComponent::OnCreate() {
    entity->collisionComponent->onCollisionEnter.AddForever([this](LevelEntity& other) {
        if (ShouldTriggerByEntity(other))
            TriggerByEntity(other);
    });
}

void EndGoalTriggerComponent::OnPool() {
    LockTriggerComponent::OnPool();
    // Without this, a pooled goal would go on reacting to moves in the level.
    _moves.End();
}

bool EndGoalTriggerComponent::ShouldTriggerByEntity(const LevelEntity& other) const {
    // Contacts outside an active round are rejected before the lock's own conditions are checked.
    return entity->environment->gameState->isRoundActive && LockTriggerComponent::ShouldTriggerByEntity(other);
}

void EndGoalTriggerComponent::TriggerByEntity(LevelEntity& other) {
    LockTriggerComponent::TriggerByEntity(other);
    _moves = entity->environment->movementSystem->onMoveOperationWillStart.Add(
        [this](LevelEntity& mover, MoveOperation& operation) { Celebrate(mover, operation); });

    // The winner sheds its effects and becomes invulnerable before the round ends.
    EffectComponentExtensions::ClearEffects(other);
    other.SetVulnerable(false);
    other.movementComponent->skipUpdates = false;
    Cues::PlaySound(*entity, winSound);

    GameState& gameState = *entity->environment->gameState;
    // A win after using a hint is reported as UseHint, not as Win.
    gameState.End(gameState.roundResult.hintUsed ? EndResult::UseHint : EndResult::Win);
}

// Turns the player's recoil from the goal into a celebration, which takes longer and has another animation.
void EndGoalTriggerComponent::Celebrate(const LevelEntity& mover, MoveOperation& operation) const {
    // Moves of other entities, and other moves of the winner, stay as they are.
    if (&mover != triggerer || operation.type != MoveOperation::Type::Recoil)
        return;
    operation.timeScaledTickDuration = CelebrationInTimeScaledTicks;
    operation.baseAnimationName = "celebrate";
}

} // namespace warren
