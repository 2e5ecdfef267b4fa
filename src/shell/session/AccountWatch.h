#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

namespace warren {

// Finds out whether the player's account has changed elsewhere: on another device, or by a request whose response got
// lost.
class AccountWatch final : public Component {
public:
    // Raised if a check finds that the account has changed, and after each check that Doubt() has started. Listeners
    // that show data of the player should reload it.
    Event<> onNews;

    // Checks the account. Call this when the player opens a page. Does nothing if a check is already running.
    void Ask();
    // Checks the account, and raises `onNews` even if it is unchanged. Call this when the player has returned to the
    // game, or when a request failed unexpectedly.
    void Doubt();

private:
    Routine Learn();

    RoutineHandle _learning;
    bool _isInDoubt = false;
};

} // namespace warren
