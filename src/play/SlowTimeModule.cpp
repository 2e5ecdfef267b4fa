/*
 * Runs slow time as a small state machine. A queued request only changes the state; BeforeTick()
 * carries it out on an even tick, when the synced step drops from 2 to 1 or goes back to 2.
 */
#include "play/SlowTimeModule.h"

#include "play/GameplayManager.h"
#include "simulation/TickLog.h"

namespace warren {

void SlowTimeModule::QueueBeginSlowTime() {
    // While an end is queued, time is still slow, so a new request merely cancels that end.
    _state = IsActive() ? State::Active : State::QueueBegin;
}

void SlowTimeModule::QueueEndSlowTime() {
    // A begin that is still queued is dropped, as nothing has been slowed yet.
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
    // Must be read before the state is reset; otherwise the step would never be restored.
    const bool wasActive = IsActive();
    _state = State::Inactive;
    if (!wasActive)
        return;
    TickLogInfo(_manager.Environment().gameplayTick, *this, "End slow time");
    _manager.Environment().SetSyncedDeltaTicks(2);
    onChanged.Raise(false);
}

} // namespace warren
