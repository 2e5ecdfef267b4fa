#pragma once

#include "server/RateLimiter.h"

namespace warren {

// Rate limits: so many at once, then one in each interval.
struct RateLimits {
    // Passwords for an account, from each network and from each device where its player has logged in. Right ones don't
    // count.
    RateLimiter passwords{10, std::chrono::minutes(1)};
    // Passwords from a network, which may be a school, over all accounts.
    RateLimiter passwordsOfNetwork{300, std::chrono::seconds(2)};

    RateLimiter letters{5, std::chrono::hours(1)}; // e-mails of a kind to an account
    RateLimiter news{3, std::chrono::hours(4)};    // e-mails that tell a player of news

    RateLimiter gifts{50, std::chrono::minutes(1)}; // a player's tips, offers, and gift codes that don't exist
};

} // namespace warren
