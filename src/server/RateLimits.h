#pragma once

#include "server/RateLimiter.h"

namespace warren {

// All rate limits of the server. For example, {10, std::chrono::minutes(1)} allows ten tries immediately, and then one
// more each minute.
struct RateLimits {
    // Limits the wrong passwords for one account. Each network has its own count, and so has each device where the
    // player has logged in.
    RateLimiter passwords{10, std::chrono::minutes(1)};
    // Limits the wrong passwords that come from one network, which may be a school, for all accounts together.
    RateLimiter passwordsOfNetwork{300, std::chrono::seconds(2)};

    RateLimiter letters{5, std::chrono::hours(1)}; // e-mails of one kind to one account
    RateLimiter news{3, std::chrono::hours(4)};    // e-mails that tell a player about news

    RateLimiter gifts{50, std::chrono::minutes(1)}; // a player's tips, offers, and tries at invalid gift codes
};

} // namespace warren
