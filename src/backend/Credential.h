#pragma once

#include "backend/records/User.h"
#include "engine/RecordFwd.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// The stored login, which the program repeats at its next start. It holds the password itself, so it goes nowhere but
// into its encrypted file. After a logout there is no password in it, but the login page still offers the address.
struct Credential {
    std::string username;
    std::string email;
    std::string password;
    bool isAdmin = false;
    std::string newEmail;                  // that a game of January 2027 asked for; the player may log in with it now
    std::vector<std::string> newPasswords; // one of them may have taken the place of the other: no answer said so
    bool isLost = false;                   // what was stored is damaged, and at most the address is known; never stored
    bool isRefused = false;                // the backend knows no such login, for now; never stored

    // That of this run, if there is one; nobody's while another login is tried.
    static std::optional<Credential>& CachedCredential();

    // Of the account with which this device is logged in, also while a login is tried, and when what was stored is
    // damaged. Empty for a guest, and after a logout.
    static std::string KnownEmail();

    // These bring the file and the login of this run in line.
    static void LoadCredential();
    static void SaveCredential(const User& user, const std::string& password);
    static void SaveNewPassword(const std::string& password);
    static void Restore(std::optional<Credential> earlier);
    static void DeleteCredential();
    // Once more, for want of room before.
    static void SaveAgain();
    // Whether the next start will know it as it is now.
    static bool IsKept();

    // The pass phrase of its file: a random one that lies beside it, for its owner's eyes only, twice. Empty when it
    // can't be kept; then no login should be stored either.
    static std::string PassPhrase();

private:
    static void Save();
};

template<> Record<Credential> Describe();

} // namespace warren
