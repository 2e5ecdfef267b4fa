#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

namespace warren {

// Learns what has become of the player's account elsewhere: on another device, or by a request whose answer got lost.
class AccountWatch final : public Component {
public:
    // The account is another one than the game knew, or the game has been in doubt. Whoever shows more than the account
    // asks for that anew.
    Event<> onNews;

    // When the player opens a page. One answer is enough for all who ask until it comes.
    void Ask();
    // When he has been away, or something went otherwise than the game believed.
    void Doubt();

private:
    Routine Learn();

    RoutineHandle _learning;
    bool _isInDoubt = false;
};

} // namespace warren
