#pragma once

#include "engine/Event.h"

namespace warren {

class GameplayManager;

// Lets everything but the player and what he moves go at half its pace, until it is ended; also over the end of a
// round.
class SlowTimeModule {
public:
    enum class State { Inactive, QueueBegin, Active, QueueEnd };

    Event<bool> onChanged; // whether time is slow now

    explicit SlowTimeModule(GameplayManager& manager) : _manager(manager) {}

    bool IsActive() const { return _state == State::Active || _state == State::QueueEnd; }
    bool HasActivated() const { return _hasActivated; } // in this level, since it was opened

    // With the next even tick, so that what counts half ticks has none left over.
    void QueueBeginSlowTime();
    void QueueEndSlowTime();
    void BeforeTick(int tick);

    // At once. A hint ends when time gets slow: its moves would come too early.
    void BeginSlowTime();
    void EndSlowTime();

private:
    GameplayManager& _manager;
    State _state = State::Inactive;
    bool _hasActivated = false;
};

} // namespace warren
