#pragma once

#include "server/Patience.h"

namespace warren {

// How often strangers may try what would get them in, or leaves something behind that nobody owns.
struct TryLimits {
    Patience newcomers{300, std::chrono::seconds(2)}; // of a network: a school is one, too
    // Addresses that those of a network want beside their first one, or that somebody has: each answer tells whether it
    // is free.
    Patience addresses{300, std::chrono::seconds(10)};
    Patience addressesOfPlayer{10, std::chrono::hours(1)}; // beside his first one: there is a letter to each
    // Accounts begun with one address, by newcomers of a network and by others, and passwords that a player has wanted
    // for his own: each tells whether somebody else with that address has it, but a class may have its teacher's.
    Patience accountsOfNetwork{60, std::chrono::minutes(1)};
    Patience accounts{120, std::chrono::minutes(1)};
    Patience accountsOfPlayer{10, std::chrono::hours(1)};
    // Until those who begin them aren't told any more: by all together, and beside those the first from each network.
    Patience accountsOfAddress{30, std::chrono::minutes(5)};
    Patience firstAccounts{3, std::chrono::hours(8)};

    // Letters to a mailbox that a network causes, to all together, and such with news for a player. Whoever runs the
    // server may pass each on at once: then nothing else would slow down what strangers cause. The owner is elsewhere,
    // and gets his; a class may have its teacher's address.
    Patience letters{200, std::chrono::minutes(5)};
    Patience lettersOfNetwork{500, std::chrono::minutes(1)};
    // To addresses that nobody has confirmed for the account: by all together, and beside those the first from each
    // network for each purpose: whoever has just signed up may have forgotten his password.
    Patience lettersToStrangers{30, std::chrono::minutes(10)};
    Patience firstLetters{3, std::chrono::hours(1)};
    // Beside these, from each network to a mailbox by other names: a family may have one for all its children, and dots
    // are read over by many providers, but not by all.
    Patience otherNames{7, std::chrono::hours(1)};
    Patience news{3, std::chrono::hours(4)};

    // Wrong passwords of an account. Its owner must get in while others guess, so the first from each network are free.
    // Others of that network have nothing to do with it.
    Patience account{10, std::chrono::seconds(30)};
    Patience visitor{6, std::chrono::minutes(10)};
    // For whichever accounts: a device's own are few, so that no pupil uses up those of his school.
    Patience guessesOfDevice{30, std::chrono::seconds(30)};
    Patience guesses{300, std::chrono::seconds(3)};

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
