#include "backend/Credential.h"

#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

namespace warren {

namespace {

std::filesystem::path CredentialFile() {
    return ServerContext::Instance().FileOf("user");
}

std::string ShortName() {
    return StringExtensions::ShortenPersistentDataPath(CredentialFile().string());
}

} // namespace

std::optional<Credential>& Credential::CachedCredential() {
    static PerGame<std::optional<Credential>> credential;
    return *credential;
}

void Credential::LoadCredential() {
    std::error_code ignored;
    const std::string passPhrase = std::filesystem::exists(CredentialFile(), ignored) ? PassPhrase() : "";
    if (passPhrase.empty())
        return;
    CachedCredential() = FileManager::LoadObjectFromEncryptedFile<Credential>(CredentialFile(), passPhrase);
    if (CachedCredential())
        Logger::Info("Credential", "Loaded credential from: " + ShortName());
}

void Credential::SaveCredential(const User& user, const std::string& password) {
    const bool isSame = CachedCredential() && CachedCredential()->email == user.email;
    const std::string newEmail = isSame ? CachedCredential()->newEmail : std::string();
    CachedCredential() = {user.username, user.email, password, user.isAdmin, newEmail, {}};
    Save();
}

void Credential::SaveNewEmail(const std::string& email) {
    if (!CachedCredential())
        return;
    CachedCredential()->newEmail = email;
    Save();
}

void Credential::SaveNewPassword(const std::string& password) {
    if (!CachedCredential())
        return;
    CachedCredential()->newPasswords.push_back(password);
    Save();
}

void Credential::Restore(std::optional<Credential> earlier) {
    CachedCredential() = std::move(earlier);
    if (CachedCredential())
        Save();
}

void Credential::Save() {
    const std::string passPhrase = PassPhrase();
    if (!passPhrase.empty() &&
        FileManager::SaveObjectToEncryptedFile(*CachedCredential(), CredentialFile(), passPhrase))
        Logger::Info("Credential", "Saved credential to: " + ShortName());
}

void Credential::DeleteCredential() {
    CachedCredential().reset();
    FileManager::DeleteFile(CredentialFile());
}

std::string Credential::PassPhrase() {
    const std::filesystem::path file = DataFolder::Path() / "user_key";
    std::error_code error;
    if (std::filesystem::exists(file, error) || error) {
        const Result<std::string> kept = FileManager::LoadFile(file);
        return kept ? *kept : std::string();
    }
    std::string fresh = StringExtensions::RandomAlphaNumericString(32);
    return FileManager::SaveToFile(fresh, file) ? fresh : std::string();
}

template<> Record<Credential> Describe() {
    return {
        {"username", &Credential::username}, {"email", &Credential::email},
        {"password", &Credential::password}, {"isAdmin", &Credential::isAdmin},
        {"newEmail", &Credential::newEmail}, {"newPasswords", &Credential::newPasswords},
    };
}

} // namespace warren
