#pragma once

#include "engine/RecordJson.h"
#include "engine/Result.h"

#include <cstddef>
#include <filesystem>
#include <string>
#include <string_view>

namespace warren {

// Texts under a pass phrase, as one line of Base64: 32 bytes of salt, 32 of initial vector, then the cipher text. The
// salt and the pass phrase make the key (PBKDF2 with HMAC-SHA1), and Rijndael with a 256-bit block seals the text. An
// empty text stays empty.
//
// Safe to use on any thread.
namespace Encryption {

inline constexpr int DerivationIterations = 1000;

// Pass phrases of this build; they are settings, see CMakeLists.txt. An empty one below stands for the default.
std::string_view DefaultKey();
std::string_view LevelKey(); // of the levels that a player builds

// Gives the log its pass phrase and cipher, so that its encryption only has to be switched on.
void SetUpLog();

std::string Encrypt(std::string_view plainText, std::string_view passPhrase = {});
Result<std::string> Decrypt(std::string_view cipherText, std::string_view passPhrase = {});

// The MD5 digest of a file as 32 upper-case digits, for checksums that others ask for.
Result<std::string> GetMD5(const std::filesystem::path& file);

// How long the result of Encrypt is for a text of that many bytes.
size_t EncryptedLength(size_t plainLength);

template<class T> std::string EncryptObject(const T& object, std::string_view passPhrase = {}) {
    return Encrypt(ToJson(object), passPhrase);
}

template<class T> Result<T> DecryptToObject(std::string_view cipherText, std::string_view passPhrase = {}) {
    const Result<std::string> json = Decrypt(cipherText, passPhrase);
    return json ? FromJson<T>(*json, NoJsonLimits) : Failure{json.Error()};
}

} // namespace Encryption

// An encrypted record that is part of another one.
struct EncryptedAsset {
    std::string encryptedDefinition;

    template<class T> void Encrypt(const T& object, std::string_view passPhrase = {}) {
        encryptedDefinition = Encryption::EncryptObject(object, passPhrase);
    }
    template<class T> Result<T> Decrypt(std::string_view passPhrase = {}) const {
        return Encryption::DecryptToObject<T>(encryptedDefinition, passPhrase);
    }
};

} // namespace warren
