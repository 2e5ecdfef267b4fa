#pragma once

#include "engine/Event.h"

namespace warren {

class GameplayManager;

// Slows enemies and machines down to half speed, but not the player and pushed objects. Slow time lasts until it is
// ended, even over several rounds.
class SlowTimeModule {
public:
    enum class State { Inactive, QueueBegin, Active, QueueEnd };

    Event<bool> onChanged; // argument: whether time is slow now

    explicit SlowTimeModule(GameplayManager& manager) : _manager(manager) {}

    bool IsActive() const { return _state == State::Active || _state == State::QueueEnd; }
    bool HasActivated() const { return _hasActivated; } // whether slow time has been used since the level was opened

    // QueueBeginSlowTime() and QueueEndSlowTime() wait for the next even tick. Enemies and machines advance by half a
    // tick in slow time, so slow time must last an even number of ticks.
    void QueueBeginSlowTime();
    void QueueEndSlowTime();
    void BeforeTick(int tick);

    // Both functions take effect immediately. Slow time stops a hint, because the hint's moves would come too early.
    void BeginSlowTime();
    void EndSlowTime();

private:
    GameplayManager& _manager;
    State _state = State::Inactive;
    bool _hasActivated = false;
};

} // namespace warren
