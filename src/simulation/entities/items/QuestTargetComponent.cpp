/*
 * Counts an entity once towards a quest whose progress it shares with other targets. Configure()
 * starts listening, and a subclass calls Count() when its event happens. Count() raises the shared
 * amount, then stops this target. The target that completes the quest also stops all others that
 * still count towards it.
 */
#include "simulation/entities/items/QuestTargetComponent.h"

#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

void QuestTargetComponent::Configure(const std::shared_ptr<QuestProgress>& quest) {
    // Drops a former quest first, so that a target never listens for two.
    StopCounting();
    if (!quest || quest->IsComplete())
        return;
    _quest = quest;
    BeginListening();
}

void QuestTargetComponent::Count() {
    if (!_quest)
        return;
    // This copy keeps the progress usable after StopCounting() has cleared _quest.
    const std::shared_ptr<QuestProgress> quest = _quest;
    ++quest->completedAmount;
    // Must come before StopCounting(), because it reads _quest. With 2 of 3 done, it shows "3/3"
    // as a complete count.
    ShowCount();
    StopCounting();

    const bool isComplete = quest->IsComplete();
    if (isComplete)
        CompleteQuest(*quest);
    Cues::SpawnParticles(*entity, isComplete ? "ItemPickupBurstParticles" : "ItemPickupParticles");
    Cues::PlaySound(*entity, isComplete ? "reward_open" : "success");
}

void QuestTargetComponent::ShowCount() const {
    Cues::ShowMessage(*entity, std::to_string(_quest->completedAmount) + "/" + std::to_string(_quest->requiredAmount),
                      _quest->IsComplete() ? Cue::MessageKind::CompleteCount : Cue::MessageKind::Count);
}

void QuestTargetComponent::StopCounting() {
    StopListening();
    _quest = nullptr;
}

void QuestTargetComponent::CompleteQuest(const QuestProgress& quest) const {
    entity->environment->gameState->onImpact.Raise(Impact::Light);
    for (const LevelEntity* other : entity->environment->AllEntities()) {
        other->ForEach<QuestTargetComponent>([&quest](QuestTargetComponent& target) {
            // Compares the shared object, not its amounts, so another quest with equal numbers
            // goes on.
            if (target._quest.get() == &quest)
                target.StopCounting();
        });
    }
}

void CollideQuestComponent::OnCreate() {
    // This handler stays connected while no quest is set; Count() then does nothing.
    entity->collisionComponent->onCollisionEnter.AddForever([this](LevelEntity& other) {
        if (&other == entity->environment->localPlayer)
            Count();
    });
}

void SlideIceQuestComponent::BeginListening() {
    _moves = entity->environment->movementSystem->onMoveOperationDidStart.Add(
        [this](LevelEntity& mover, const MoveOperation& operation) {
            // Counts when a slip starts from the ground at this entity. Count() ends the
            // subscription from within this handler.
            if (&mover == entity->environment->localPlayer && operation.type == MoveOperation::Type::Slip &&
                operation.FromLandingEntity() == GroundedComponentExtensions::GroundEntityToCenterTo(entity, false))
                Count();
        });
}

void SlideIceQuestComponent::StopListening() {
    // Also called when nothing was subscribed, for example by Configure() on a new target.
    _moves.End();
}

} // namespace warren
