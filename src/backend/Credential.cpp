#include "backend/Credential.h"

#include "backend/FileManager.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"
#include "engine/Record.h"

namespace warren {

std::optional<Credential>& Credential::CachedCredential() {
    static std::optional<Credential> credential;
    return credential;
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
        {"username", &Credential::username},
        {"email", &Credential::email},
        {"password", &Credential::password},
        {"isAdmin", &Credential::isAdmin},
    };
}

} // namespace warren
