#pragma once

#include "server/Patience.h"

namespace warren {

// How often strangers may try what would get them in, or leaves something behind that nobody owns.
struct TryLimits {
    Patience favours{100, std::chrono::seconds(5)};  // new players and letters, for a network
    Patience passwords{20, std::chrono::seconds(5)}; // wrong ones, from a network

    // Wrong ones of an account. Its owner must get in while others guess, so the first from each network are free.
    Patience account{10, std::chrono::seconds(30)};
    Patience visitor{3, std::chrono::hours(8)};
};

} // namespace warren
