#include "server/Secrets.h"

#include "core/StringExtensions.h"
#include "server/VisibleText.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cctype>
#include <cstddef>
#include <cstdlib>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace warren::Secrets {

namespace {

constexpr int TokenLength = 32;

// These settings make the hashing of a password take 16 MB and about 40 ms.
constexpr uint64_t Cost = 1 << 14;
constexpr uint64_t BlockSize = 8;
constexpr uint64_t MostMemory = 32 << 20;

std::string ToHex(std::string_view bytes) {
    constexpr std::string_view Digits = "0123456789abcdef";
    std::string text;
    for (const char byte : bytes) {
        text += Digits[static_cast<unsigned char>(byte) >> 4];
        text += Digits[static_cast<unsigned char>(byte) & 15];
    }
    return text;
}

std::string Stretch(std::string_view password, std::string_view salt) {
    std::string key(32, '\0');
    if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                       salt.size(), Cost, BlockSize, 1, MostMemory, reinterpret_cast<unsigned char*>(key.data()),
                       key.size()) != 1)
        throw std::runtime_error("the password could not be stretched");
    return ToHex(key);
}

struct KeptMemory {
    alignas(64) std::array<std::byte, MostMemory> bytes;
    std::atomic<bool> isTaken;
};

std::array<KeptMemory, 8> keptMemory; // for up to eight passwords that are hashed at the same time

void* Take(size_t size, const char*, int) {
    constexpr size_t Large = 16 << 20;
    if (size >= Large && size <= MostMemory) {
        for (KeptMemory& kept : keptMemory) {
            if (!kept.isTaken.exchange(true))
                return kept.bytes.data();
        }
    }
    return std::malloc(size);
}

void* Resize(void* memory, size_t size, const char*, int) {
    return std::realloc(memory, size);
}

void GiveBack(void* memory, const char*, int) {
    const auto kept = std::ranges::find(keptMemory, memory, [](KeptMemory& each) { return each.bytes.data(); });
    if (kept != keptMemory.end())
        kept->isTaken = false;
    else
        std::free(memory);
}

} // namespace

void KeepMemory() {
    CRYPTO_set_mem_functions(Take, Resize, GiveBack);
}

std::string NewId() {
    std::string bytes(12, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(bytes.size())) != 1)
        throw std::runtime_error("the system gives no random numbers");
    return ToHex(bytes);
}

std::string NewSharingToken() {
    constexpr int Length = 6;
    std::string token = StringExtensions::RandomAlphaNumericString(Length);
    std::ranges::transform(token, token.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return token;
}

std::string NewToken() {
    return StringExtensions::RandomAlphaNumericString(TokenLength);
}

std::string Hash(std::string_view token) {
    if (token.empty())
        return {};
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned int size = 0;
    if (EVP_Digest(token.data(), token.size(), reinterpret_cast<unsigned char*>(digest.data()), &size, EVP_sha256(),
                   nullptr) != 1)
        throw std::runtime_error("the digest failed");
    digest.resize(size);
    return ToHex(digest);
}

std::string HashPassword(std::string_view password, std::string_view salt) {
    return std::string(salt) + '$' + Stretch(ComposedText(password), salt);
}

} // namespace warren::Secrets
