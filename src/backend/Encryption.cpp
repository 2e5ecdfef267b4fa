/*
 * Encrypts texts to Base64 and back, and computes file checksums. Encrypt() pads the text,
 * encrypts it, and puts the salt and initialisation vector in front; Decrypt() cuts these off
 * again, checks the lengths and removes the padding. Both get their cipher from one shared, locked
 * list of derived keys, so repeated calls with the same pass phrase and salt skip the slow
 * derivation.
 */
#include "backend/Encryption.h"

#include "backend/Base64.h"
#include "backend/Rijndael256.h"
#include "core/Logger.h"
#include "engine/Files.h"

#include <algorithm>
#include <array>
#include <list>
#include <mutex>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace warren::Encryption {

namespace {

using Block = Rijndael256::Block;
constexpr size_t BlockSize = Rijndael256::BlockSize;

Block Generate256BitsOfRandomEntropy() {
    Block block;
    if (RAND_bytes(block.data(), BlockSize) != 1)
        throw std::runtime_error("The system gives no random numbers");
    return block;
}

Block DeriveKey(std::string_view passPhrase, const Block& salt) {
    Block key;
    // The iteration count and the hash aren't stored with the text. Changing either makes all
    // existing texts unreadable.
    if (PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()), salt.data(), BlockSize,
                               DerivationIterations, BlockSize, key.data()) != 1)
        throw std::runtime_error("SHA-1 is not available");
    return key;
}

// Keeps recently used keys, because deriving a key takes longer than encrypting a small record. Encryption uses one
// salt for each pass phrase and run of the program, but always a new initialisation vector.
class Keys {
public:
    struct Entry {
        std::string passPhrase;
        Block salt;
        Rijndael256 cipher;
        bool isOwn; // whether the salt was generated in this run
    };

    // Never destroyed, because a thread may still save while the program ends.
    static Keys& Shared() {
        static Keys& keys = *new Keys();
        return keys;
    }

    Entry ForSealing(std::string_view passPhrase) {
        // Entries made for opening are passed over even if the pass phrase fits, because their
        // salt came from a stored text. If the own entry has been dropped from the list, a new
        // salt is generated.
        return Find([=](const Entry& entry) { return entry.isOwn && entry.passPhrase == passPhrase; },
                    [=] { return Make(passPhrase, Generate256BitsOfRandomEntropy(), true); });
    }
    Entry ForOpening(std::string_view passPhrase, const Block& salt) {
        // Also finds own entries, so a text that was encrypted in this run can be opened without
        // deriving its key again.
        return Find([&](const Entry& entry) { return entry.salt == salt && entry.passPhrase == passPhrase; },
                    [&] { return Make(passPhrase, salt, false); });
    }

private:
    static constexpr size_t MostKept = 16;

    static Entry Make(std::string_view passPhrase, const Block& salt, bool isOwn) {
        return {std::string(passPhrase), salt, Rijndael256(DeriveKey(passPhrase, salt)), isOwn};
    }

    template<class Test, class Maker> Entry Find(Test test, Maker make) {
        // Held during the derivation too, so a second thread that wants the same key waits and
        // then finds it. The result is a copy, because another thread may drop the entry as soon
        // as the lock is released.
        const std::lock_guard lock(_mutex);
        const auto found = std::ranges::find_if(_entries, test);
        if (found != _entries.end()) {
            // Moves the entry to the front without copying it, so that the last entry is the one
            // unused for longest.
            _entries.splice(_entries.begin(), _entries, found);
        } else {
            // If `make` throws, nothing has been inserted yet and the list is unchanged.
            _entries.push_front(make());
            if (_entries.size() > MostKept)
                _entries.pop_back();
        }
        return _entries.front();
    }

    std::mutex _mutex;
    std::list<Entry> _entries; // most recently used first
};

std::string_view OrDefault(std::string_view passPhrase) {
    return passPhrase.empty() ? DefaultKey() : passPhrase;
}

Block BlockAt(std::string_view bytes, size_t start) {
    Block block;
    std::copy_n(bytes.begin() + static_cast<ptrdiff_t>(start), BlockSize, block.begin());
    return block;
}

// Returns the length of the padding at the end: each of its bytes holds that length. 0 if the padding is invalid.
size_t PaddingOf(std::string_view bytes) {
    // `bytes` mustn't be empty and must have at least `count` bytes; Decrypt() ensures both by
    // demanding a whole block of cipher text.
    const char last = bytes.back();
    const size_t count = static_cast<unsigned char>(last);
    const bool isPadding =
        count >= 1 && count <= BlockSize &&
        std::ranges::all_of(bytes.substr(bytes.size() - count), [last](char c) { return c == last; });
    return isPadding ? count : 0;
}

} // namespace

std::string_view DefaultKey() {
    return WARREN_STORAGE_KEY;
}

std::string_view LevelKey() {
    return WARREN_LEVEL_KEY;
}

void SetUpLog() {
    Logger::Settings& settings = Logger::GetSettings();
    settings.passPhrase = WARREN_LOG_KEY;
    settings.encrypt = &Encrypt;
    // Decrypt() reports failure in its result, but this hook returns the plain text, so a failure
    // becomes an exception.
    settings.decrypt = [](std::string_view cipherText, std::string_view passPhrase) {
        Result<std::string> text = Decrypt(cipherText, passPhrase);
        if (!text)
            throw std::runtime_error(text.Error());
        return std::move(*text);
    };
}

std::string Encrypt(std::string_view plainText, std::string_view passPhrase) {
    if (plainText.empty())
        return {};
    const Keys::Entry key = Keys::Shared().ForSealing(OrDefault(passPhrase));
    const Block initial = Generate256BitsOfRandomEntropy();

    // Between 1 and 32 bytes, never 0, so that there is always padding to remove. A text of 5
    // bytes gets 27 bytes of value 27; one of 64 bytes gets a whole block of 32.
    const size_t padding = BlockSize - plainText.size() % BlockSize;
    std::string sealed(plainText);
    sealed.append(padding, static_cast<char>(padding));
    key.cipher.Encrypt(sealed, initial);

    std::string all(key.salt.begin(), key.salt.end());
    all.append(initial.begin(), initial.end());
    return Base64::Encode(all += sealed);
}

Result<std::string> Decrypt(std::string_view cipherText, std::string_view passPhrase) {
    if (cipherText.empty())
        return std::string();
    const std::optional<std::string> all = Base64::Decode(cipherText);
    if (!all)
        return Failure{"the text is no Base64"};
    // The minimum is 96 bytes: salt, initialisation vector and one block, since even the shortest
    // text is padded to a block.
    if (all->size() < 3 * BlockSize || all->size() % BlockSize != 0)
        return Failure{"the encrypted text is cut off"};

    const Keys::Entry key = Keys::Shared().ForOpening(OrDefault(passPhrase), BlockAt(*all, 0));
    // The cipher text starts after the two blocks for salt and vector, and is decrypted in place.
    std::string plain = all->substr(2 * BlockSize);
    key.cipher.Decrypt(plain, BlockAt(*all, BlockSize));
    const size_t padding = PaddingOf(plain);
    if (padding == 0)
        return Failure{"the pass phrase is another one, or the text is damaged"};
    plain.resize(plain.size() - padding);
    return plain;
}

Result<std::string> GetMD5(const std::filesystem::path& file) {
    std::string bytes;
    // The whole file is read into memory before it is hashed.
    if (const std::error_code error = Files::Read(file, bytes))
        return Failure{error.message()};
    std::array<unsigned char, 16> digest{};
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    std::string digits;
    for (const unsigned char byte : digest) {
        constexpr std::string_view Digits = "0123456789ABCDEF";
        // The high half comes first: byte 175 gives 10 and 15, thus "AF".
        digits += Digits[byte / 16];
        digits += Digits[byte % 16];
    }
    return digits;
}

size_t EncryptedLength(size_t plainLength) {
    if (plainLength == 0)
        return 0;
    // The 3 stands for the salt, the vector and the last block, which contains the padding. 5
    // bytes give 3 * 32 = 96 bytes, or 128 characters; 32 bytes give 128 bytes, or 172 characters.
    // Must match the layout in Encrypt().
    const size_t bytes = (plainLength / BlockSize + 3) * BlockSize;
    return (bytes + 2) / 3 * 4;
}

} // namespace warren::Encryption
