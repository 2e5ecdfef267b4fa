#pragma once

#include "backend/records/User.h"
#include "engine/RecordFwd.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// The stored login, with which the program logs in at the next start. It contains the password, so it may only be
// stored in its encrypted file. After a logout the password is empty, but the login page still offers the e-mail
// address.
struct Credential {
    std::string username;
    std::string email;
    std::string password;
    bool isAdmin = false;
    std::string newEmail;                  // e-mail address that may have replaced `email`; only in older files
    std::vector<std::string> newPasswords; // new passwords that the backend hasn't confirmed; any may be valid
    bool isLost = false;                   // the stored login is damaged, and only the e-mail is known; never stored
    bool isRefused = false;                // the backend has refused this login; never stored

    // The login of this run. Empty if there is none, and while another login is tried.
    static std::optional<Credential>& CachedCredential();

    // The e-mail of the account that is logged in on this device. Also known while another login is tried, and when the
    // stored login is damaged. Empty for guests and after a logout.
    static std::string KnownEmail();

    // These functions load, store or delete the login. They also update CachedCredential().
    static void LoadCredential();
    static void SaveCredential(const User& user, const std::string& password);
    static void SaveNewPassword(const std::string& password);
    static void Restore(std::optional<Credential> earlier);
    static void DeleteCredential();
    // Saves the login again if the last save failed, because the disk may have free space now.
    static void SaveAgain();
    // Whether the login's file is up to date, so that the next start can log in with it.
    static bool IsKept();

    // The random key that encrypts the login. It lies beside the login in two copies, which only the owner can read.
    // Empty if it can't be saved; then the login mustn't be stored either.
    static std::string PassPhrase();

private:
    static void Save();
};

template<> Record<Credential> Describe();

} // namespace warren
