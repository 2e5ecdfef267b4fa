/*
 * Keeps the login of this run in memory and mirrors it to an encrypted file, whose random key lies
 * in two files of its own. Changes go to CachedCredential() first, and Save() then writes that
 * state and records whether it worked. A separate address file holds just the e-mail, under a key
 * that doesn't depend on the random one, so the address can survive the loss of the login.
 * LoadCredential() falls back from the login file to the second key and finally to that address.
 */
#include "backend/Credential.h"

#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

#include <algorithm>
#include <cctype>

namespace warren {

namespace {

// ReadKey() rejects keys of any other length, so another value here would make the stored keys,
// and the logins encrypted with them, unreadable.
constexpr int KeyLength = 32;

std::filesystem::path CredentialFileName() {
    return ServerContext::Instance().FileOf("user");
}

// Holds only the e-mail address of the player who is logged in, encrypted with the build's key.
std::filesystem::path AddressFile() {
    return ServerContext::Instance().FileOf("user_address");
}

// Whether the file is outdated, because the last save failed.
bool& IsFileOutdated() {
    static PerGame<bool> isOld;
    return *isOld;
}

std::string ShortName() {
    return StringExtensions::ShortenPersistentDataPath(CredentialFileName().string());
}

// The file with the key. A second copy lies beside it, because a file may get damaged.
std::filesystem::path KeyFile() {
    return DataFolder::Path() / "user_key";
}

// Empty if the file is missing or damaged.
std::string ReadKey(const std::filesystem::path& file) {
    const Result<std::string> key = FileManager::LoadFile(file);
    const bool isWhole = key && key->size() == KeyLength &&
                         std::ranges::all_of(*key, [](char c) { return std::isalnum(static_cast<unsigned char>(c)); });
    return isWhole ? *key : std::string();
}

// Moves an existing file aside before writing, so a damaged key isn't overwritten.
bool WriteKey(const std::string& key, const std::filesystem::path& file) {
    std::error_code ignored;
    if (std::filesystem::exists(file, ignored))
        FileManager::SetAside(file);
    return FileManager::SaveToFile(key, file);
}

// Without a key nothing is tried, as an empty pass phrase would not stand for the random key.
std::optional<Credential> ReadCredential(const std::string& passPhrase) {
    return passPhrase.empty() ? std::nullopt
                              : FileManager::LoadObjectFromEncryptedFile<Credential>(CredentialFileName(), passPhrase);
}

} // namespace

std::optional<Credential>& Credential::CachedCredential() {
    static PerGame<std::optional<Credential>> credential;
    return *credential;
}

bool Credential::IsKept() {
    return !IsFileOutdated();
}

std::string Credential::KnownEmail() {
    // A login without a password doesn't count as logged in, so the address file decides then.
    if (CachedCredential() && !CachedCredential()->password.empty())
        return CachedCredential()->email;
    const auto known = FileManager::LoadObjectFromEncryptedFile<Credential>(AddressFile());
    return known ? known->email : std::string();
}

void Credential::LoadCredential() {
    std::error_code ignored;
    const std::filesystem::path previous = FileManager::PreviousFile(CredentialFileName());
    if (std::filesystem::exists(CredentialFileName(), ignored) || std::filesystem::exists(previous, ignored)) {
        const std::string passPhrase = PassPhrase();
        CachedCredential() = ReadCredential(passPhrase);
        // Determined before the second key is tried. A login that only that key opens therefore
        // counts as not whole, and is saved again below with the key from PassPhrase().
        const bool isWhole = CachedCredential() && FileManager::AreBothReadable(CredentialFileName(), passPhrase);
        if (!CachedCredential())
            CachedCredential() = ReadCredential(ReadKey(FileManager::PreviousFile(KeyFile())));
        if (CachedCredential()) {
            Logger::Info("Credential", "Loaded credential from: " + ShortName());
            if (!isWhole)
                Save();
            return;
        }
        // Neither key opens the login. Both files are moved away under other names instead of
        // being deleted, and the e-mail is all that can still be recovered.
        FileManager::SetAside(CredentialFileName());
        FileManager::SetAside(previous);
    }
    CachedCredential() = FileManager::LoadObjectFromEncryptedFile<Credential>(AddressFile());
    if (CachedCredential())
        CachedCredential()->isLost = true;
}

void Credential::SaveCredential(const User& user, const std::string& password) {
    // Replaces the whole record, which also drops unconfirmed new passwords and resets `isLost`
    // and `isRefused`.
    CachedCredential() = {user.username, user.email, password, user.isAdmin, {}, {}};
    Save();
}

void Credential::SaveNewPassword(const std::string& password) {
    if (!CachedCredential())
        return;
    // `password` keeps its old value, because it isn't known yet which of them the backend
    // accepts.
    CachedCredential()->newPasswords.push_back(password);
    Save();
}

void Credential::Restore(std::optional<Credential> earlier) {
    // An empty `earlier` clears only the login in memory; the files stay as they are.
    CachedCredential() = std::move(earlier);
    if (CachedCredential())
        Save();
}

void Credential::SaveAgain() {
    // A lost login has just an e-mail. Saving it would store a login without a password.
    if (CachedCredential() && !CachedCredential()->isLost)
        Save();
}

// Needs a login in CachedCredential(), which it dereferences without a test.
void Credential::Save() {
    const std::string passPhrase = PassPhrase();
    // The empty key is tested first, so that the login isn't written at all if its key couldn't be
    // saved.
    IsFileOutdated() = passPhrase.empty() || !FileManager::SaveObjectToEncryptedFileTwice(
                                                 *CachedCredential(), CredentialFileName(), passPhrase);
    if (IsFileOutdated())
        return;
    Logger::Info("Credential", "Saved credential to: " + ShortName());
    if (CachedCredential()->password.empty())
        return; // the address file below is only written for a player who is logged in
    // Skips the write if the address file already has this e-mail, which is the usual case when
    // only a password changes.
    const auto known = FileManager::LoadObjectFromEncryptedFile<Credential>(AddressFile());
    if (known && known->email == CachedCredential()->email)
        return;
    Credential address;
    address.email = CachedCredential()->email;
    FileManager::SaveObjectToEncryptedFileTwice(address, AddressFile());
}

void Credential::DeleteCredential() {
    CachedCredential().reset();
    FileManager::DeleteFile(AddressFile());
    FileManager::DeleteFile(CredentialFileName());
    std::error_code ignored;
    // If the file couldn't be deleted, it still has the old login and no longer matches the empty
    // one in memory, so IsKept() returns false.
    IsFileOutdated() = std::filesystem::exists(CredentialFileName(), ignored);
}

// Also repairs the key files. If only one copy is readable, it is written over the other's place;
// if neither is, a new key goes to both, and logins encrypted with the old key can't be opened
// with it.
std::string Credential::PassPhrase() {
    const std::filesystem::path second = FileManager::PreviousFile(KeyFile());
    const std::string key = ReadKey(KeyFile());
    const std::string copy = ReadKey(second);
    std::string chosen = !key.empty()    ? key
                         : !copy.empty() ? copy
                                         : StringExtensions::RandomAlphaNumericString(KeyLength);
    // A key that isn't in the main file must not be used, since the next start might not find it.
    // Failing to write the second copy is tolerated below.
    if (key.empty() && !WriteKey(chosen, KeyFile()))
        return {};
    if (copy.empty())
        WriteKey(chosen, second);
    return chosen;
}

template<> Record<Credential> Describe() {
    // `isLost` and `isRefused` are left out, so a login read from its file starts with both false.
    return {
        {"username", &Credential::username}, {"email", &Credential::email},
        {"password", &Credential::password}, {"isAdmin", &Credential::isAdmin},
        {"newEmail", &Credential::newEmail}, {"newPasswords", &Credential::newPasswords},
    };
}

} // namespace warren
