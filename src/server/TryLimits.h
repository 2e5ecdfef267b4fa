#pragma once

#include "server/Patience.h"

namespace warren {

// Rate limits: so many at once, then one in each interval.
struct TryLimits {
    Patience newcomers{300, std::chrono::seconds(2)}; // new guests of a network, which may be a school
    // Sign-ups of a network with addresses that are taken: the refusal tells who has an account.
    Patience addresses{300, std::chrono::seconds(10)};
    // New passwords for one address from a network. The refusal tells that another account with the address has it. A
    // whole class may use its teacher's address.
    Patience newPasswords{40, std::chrono::minutes(1)};
    // Wrong passwords for an address, from each network and from each device of its player.
    Patience passwords{10, std::chrono::minutes(1)};

    // E-mails that a network causes: to one mailbox, and to all. Whoever runs the server may forward them at once.
    Patience letters{40, std::chrono::minutes(15)};
    Patience lettersOfNetwork{500, std::chrono::minutes(1)};
    Patience news{3, std::chrono::hours(4)}; // e-mails with news for a player

    // Codes of gifts that there aren't, by a player. Too few are right for anybody to find one, however many he is.
    Patience codes{10, std::chrono::seconds(30)};

    // How many hear that somebody of a network follows them, and how often one does. They read his name, and he can
    // call himself what he likes.
    Patience followed{200, std::chrono::minutes(1)};
    Patience followers{20, std::chrono::hours(1)};

    // Coins that newcomers who count as one give one player: no more than one of them could have found. What others
    // give him isn't their matter.
    Patience gifts{600, std::chrono::seconds(2)};
    Patience giftsOfDays{2000, std::chrono::seconds(43)};
};

} // namespace warren
