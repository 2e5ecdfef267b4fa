#pragma once

#include "server/Patience.h"
#include "server/Places.h"

namespace warren {

// How often strangers may try what would get them in, or costs us much.
struct TryLimits {
    Patience newcomers{300, std::chrono::seconds(2)}; // of a network: a school is one, too
    Patience letters{100, std::chrono::seconds(5)};   // asked for by a player, or by all strangers of a network
    Patience reports{10, std::chrono::seconds(60)};   // of bugs, with pictures that fill the disk

    // Wrong passwords of an account. Its owner must get in while others guess, so the first from each network are free.
    // Others of that network have nothing to do with it.
    Patience account{10, std::chrono::seconds(30)};
    Patience visitor{3, std::chrono::hours(8)};

    // A password takes 16 MB while it is stretched. Whoever is known doesn't wait behind all others, and nobody behind
    // an account that is tried without end.
    Places strangersPasswords{1, 30, 2};
    Places ownersPasswords{1, 30, 2};
};

} // namespace warren
