#pragma once

#include "engine/RecordJson.h"
#include "engine/Result.h"

#include <cstddef>
#include <filesystem>
#include <string>
#include <string_view>

namespace warren {

// Encrypts texts with a pass phrase. The result is one line of Base64: 32 bytes of salt, 32 bytes of initialisation
// vector, then the cipher text. The key is derived from the salt and the pass phrase (PBKDF2 with HMAC-SHA1), and the
// cipher is Rijndael with 256-bit blocks. An empty text stays empty.
//
// All functions are thread-safe.
namespace Encryption {

inline constexpr int DerivationIterations = 1000;

// The pass phrases of this build are set in CMakeLists.txt. The functions below use the default key if their pass
// phrase is empty.
std::string_view DefaultKey();
std::string_view LevelKey(); // for levels that players build

// Gives the logger its pass phrase and cipher, so that encryption of the log only has to be switched on.
void SetUpLog();

std::string Encrypt(std::string_view plainText, std::string_view passPhrase = {});
Result<std::string> Decrypt(std::string_view cipherText, std::string_view passPhrase = {});

// The MD5 digest of a file as 32 upper-case hexadecimal digits, for services that need such a checksum.
Result<std::string> GetMD5(const std::filesystem::path& file);

// The length of Encrypt's result for a text of `plainLength` bytes.
size_t EncryptedLength(size_t plainLength);

template<class T> std::string EncryptObject(const T& object, std::string_view passPhrase = {}) {
    return Encrypt(ToJson(object), passPhrase);
}

template<class T> Result<T> DecryptToObject(std::string_view cipherText, std::string_view passPhrase = {}) {
    const Result<std::string> json = Decrypt(cipherText, passPhrase);
    return json ? FromJson<T>(*json, NoJsonLimits) : Failure{json.Error()};
}

} // namespace Encryption

// An encrypted record that is a member of another record.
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
