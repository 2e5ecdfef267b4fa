#pragma once

#include "engine/RecordFwd.h"

#include <optional>
#include <string>

namespace warren {

// The stored login. It holds the password itself, so it goes nowhere but into its encrypted file.
struct Credential {
    std::string username;
    std::string email;
    std::string password;
    bool isAdmin = false;

    // That of this run, if there is one.
    static std::optional<Credential>& CachedCredential();

    // The pass phrase of its file: a random one that lies beside it, for its owner's eyes only. Empty when it can't be
    // kept; then no login should be stored either.
    static std::string PassPhrase();
};

template<> Record<Credential> Describe();

} // namespace warren
