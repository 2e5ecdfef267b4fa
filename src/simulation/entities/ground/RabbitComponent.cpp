/*
 * Measures how long nothing has moved in the level and derives from it whether the rabbit is bored
 * or asleep. _lastMoveTick starts at the current tick when the entity is unpooled and is renewed
 * whenever a move starts. Both states are worked out on request, so there is nothing to reset when
 * the rabbit wakes. Apart from that, the rabbit reacts to pushes with a recoil.
 */
#include "simulation/entities/ground/RabbitComponent.h"

#include "engine/Record.h"
#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

const Record<RabbitComponent>& RabbitComponent::Settings() {
    static const Record<RabbitComponent> Fields = {
        Component::Settings(),
        {"afkSeconds", &RabbitComponent::afkSeconds},
        {"longIdleSeconds", &RabbitComponent::longIdleSeconds},
    };
    return Fields;
}

void RabbitComponent::OnCreate() {
    if (entity->pushComponent)
        entity->pushComponent->onPush.AddForever([this](LevelEntity& other) { OnPush(other); });
}

void RabbitComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    if (!entity->IsInEnvironment())
        return;
    const LevelEnvironment& environment = *entity->environment;
    _lastMoveTick = environment.gameplayTick;
    // The handler ignores who moves, so a move by any entity in the level restarts the count.
    _moves = environment.movementSystem->onMoveOperationDidStart.Add(
        [this](LevelEntity&, MoveOperation&) { _lastMoveTick = entity->environment->gameplayTick; });
}

void RabbitComponent::OnPool() {
    _moves.End();
    // Makes sure that the entity is vulnerable at its next use, even if that was switched off
    // during this one.
    entity->SetVulnerable(true);
}

bool RabbitComponent::IsAsleep() const {
    // Zero or less turns sleeping off. Without this check, zero seconds would count as idled for
    // at once, as it does in IsBored.
    return afkSeconds > 0 && HasIdledFor(afkSeconds);
}

bool RabbitComponent::IsBored() const {
    return HasIdledFor(longIdleSeconds);
}

// Always false during a hint, because the player only watches then.
bool RabbitComponent::HasIdledFor(int seconds) const {
    if (!entity->IsInEnvironment())
        return false; // the rabbit is only displayed, and in no level
    constexpr float TicksPerSecond = 31.25f;
    const LevelEnvironment& environment = *entity->environment;
    // Ten seconds are 312.5 ticks, so the result can first be true 313 ticks after the last move.
    return static_cast<float>(environment.gameplayTick - _lastMoveTick) >=
               static_cast<float>(seconds) * TicksPerSecond &&
           !DestroyComponentExtensions::IsDestroyed(entity) && GroundedComponentExtensions::IsGrounded(entity) &&
           !environment.gameState->roundResult.hintUsed;
}

// The rabbit recoils from characters that it runs into, unless they are frozen.
void RabbitComponent::OnPush(LevelEntity& other) {
    if (other.characterComponent && !FreezableComponentExtensions::IsAnimationFrozen(&other))
        MovementComponentExtensions::QueueRecoilByEntity(*entity, other);
}

namespace RabbitComponentExtensions {

bool IsAsleep(const LevelEntity& entity) {
    const auto* rabbit = entity.Owner().GetComponent<RabbitComponent>();
    return rabbit && rabbit->IsAsleep();
}

bool IsBored(const LevelEntity& entity) {
    const auto* rabbit = entity.Owner().GetComponent<RabbitComponent>();
    // An entity without a RabbitComponent counts as bored, though IsAsleep returns false for it.
    return !rabbit || rabbit->IsBored();
}

} // namespace RabbitComponentExtensions

} // namespace warren
