#include "play/SlowTimeModule.h"

#include "play/GameplayManager.h"
#include "simulation/TickLog.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Enemies, machines that run, land that travels, and what will explode.
bool GoesByItself(const LevelEntity* entity) {
    const bool isEnemy = entity->characterComponent && entity->GetSpecialType() != SpecialType::Rabbit;
    const bool isRunning = entity->toggleEngineComponent && entity->toggleEngineComponent->EngineEnabled();
    return isEnemy || isRunning || entity->projectileShooterComponent ||
           entity->kind.elementalType == ElementalType::Bomb || entity->tileObject->HasRotationalMovement() ||
           PositionalMovementComponentExtensions::HasPositionalMovement(entity);
}

} // namespace

bool SlowTimeModule::HasSomethingToSlow() const {
    return std::ranges::any_of(_manager.Environment().AllEntities(), GoesByItself);
}

void SlowTimeModule::QueueBeginSlowTime() {
    _state = IsActive() ? State::Active : State::QueueBegin;
}

void SlowTimeModule::QueueEndSlowTime() {
    _state = IsActive() ? State::QueueEnd : State::Inactive;
}

void SlowTimeModule::BeforeTick(int tick) {
    if (tick % 2 != 0)
        return;
    if (_state == State::QueueBegin)
        BeginSlowTime();
    else if (_state == State::QueueEnd)
        EndSlowTime();
}

void SlowTimeModule::BeginSlowTime() {
    TickLogInfo(_manager.Environment().gameplayTick, *this, "Begin slow time");
    if (_manager.hintModule.IsActive())
        _manager.replayModule.Stop();
    _state = State::Active;
    _hasActivated = true;
    _manager.gameState->roundResult.slowTimeUsed = true;
    _manager.Environment().SetSyncedDeltaTicks(1);
    onChanged.Raise(true);
}

void SlowTimeModule::EndSlowTime() {
    const bool wasActive = IsActive();
    _state = State::Inactive;
    if (!wasActive)
        return;
    TickLogInfo(_manager.Environment().gameplayTick, *this, "End slow time");
    _manager.Environment().SetSyncedDeltaTicks(2);
    onChanged.Raise(false);
}

} // namespace warren
