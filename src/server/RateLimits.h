#pragma once

#include "server/RateLimiter.h"

namespace warren {

// All rate limits of the server. The given number of tries is allowed immediately, and then one more after each
// interval.
struct RateLimits {
    // Tries at the password of one account, from each network and from each device where the player has logged in.
    // Right passwords don't count.
    RateLimiter passwords{10, std::chrono::minutes(1)};
    // Tries at the passwords of all accounts, from one network, which may be a school.
    RateLimiter passwordsOfNetwork{300, std::chrono::seconds(2)};

    RateLimiter letters{5, std::chrono::hours(1)}; // e-mails of one kind to one account
    RateLimiter news{3, std::chrono::hours(4)};    // e-mails that tell a player about news

    RateLimiter gifts{50, std::chrono::minutes(1)}; // a player's tips, offers, and tries at invalid gift codes
};

} // namespace warren
