/*
 * Names the JSON fields of the cache file, and packs each response body into a binary record with
 * a length prefix, which is then encoded in Base64 and encrypted. Read() undoes the steps of
 * Write() in reverse. Length() predicts the size of Write()'s result without encrypting, so a
 * change to the format must be made in all three.
 */
#include "backend/HttpCacheFile.h"

#include "backend/Base64.h"
#include "backend/Encryption.h"
#include "engine/Record.h"

#include <cstdint>

namespace warren {

// These names are part of the file format, so renaming one would keep its value from being found
// in existing files.
template<> Record<HttpCacheFile::Entry> Describe() {
    return {
        {"url", &HttpCacheFile::Entry::url},
        {"serializedResponseString", &HttpCacheFile::Entry::serializedResponseString},
        {"lastModified", &HttpCacheFile::Entry::lastModified},
        {"etag", &HttpCacheFile::Entry::etag},
        {"entryTime", &HttpCacheFile::Entry::entryTime},
    };
}

template<> Record<HttpCacheFile> Describe() {
    return {
        {"maxCacheSize", &HttpCacheFile::maxCacheSize},
        {"storedSize", &HttpCacheFile::storedSize},
        {"cacheEntryByUrl", &HttpCacheFile::cacheEntryByUrl},
    };
}

namespace SerializedResponse {

namespace {

using namespace std::string_view_literals;

// Header of the stream (root 1, header -1, version 1.0), then the start of string object 1.
constexpr std::string_view Start = "\x00\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x01\x00\x00\x00\x00\x00\x00\x00"
                                   "\x06\x01\x00\x00\x00"sv;
constexpr char End = 0x0B;

// Encodes the length with seven bits per byte, lowest bits first. The high bit is set if another byte follows.
std::string LengthPrefix(size_t length) {
    // A length of 300 gives the bytes AC 02: the low seven bits are 44, plus the high bit, and the
    // rest is 2. Zero still gives one byte.
    std::string prefix;
    for (; length > 0x7F; length >>= 7)
        prefix += static_cast<char>(length | 0x80);
    return prefix += static_cast<char>(length);
}

std::optional<std::string> ReadRecord(std::string_view record) {
    if (!record.starts_with(Start))
        return std::nullopt;
    record.remove_prefix(Start.size());
    uint64_t length = 0;
    // Reads at most five bytes, or 35 bits. AC 02 gives 44 + (2 << 7) = 300.
    for (int bits = 0; bits < 35 && !record.empty(); bits += 7) {
        const auto byte = static_cast<uint8_t>(record.front());
        record.remove_prefix(1);
        length |= uint64_t{byte & 0x7Fu} << bits;
        if (byte < 0x80)
            break;
    }
    // The text and the end byte must fill the rest exactly, so truncated records and extra bytes
    // are rejected. An empty rest fails the size test first, so back() is never called on it.
    if (record.size() != length + 1 || record.back() != End)
        return std::nullopt;
    return std::string(record.substr(0, length));
}

} // namespace

std::string Write(std::string_view text) {
    std::string record(Start);
    record += LengthPrefix(text.size());
    record += text;
    record += End;
    return Encryption::Encrypt(Base64::Encode(record));
}

std::optional<std::string> Read(std::string_view stored) {
    const Result<std::string> base64 = Encryption::Decrypt(stored);
    const std::optional<std::string> record = base64 ? Base64::Decode(*base64) : std::nullopt;
    return record ? ReadRecord(*record) : std::nullopt;
}

size_t Length(size_t textLength) {
    // For 300 bytes of text, the record has 22 + 2 + 300 + 1 = 325 bytes. Base64 turns each
    // started group of three into four characters, which makes 436 before encryption.
    const size_t record = Start.size() + LengthPrefix(textLength).size() + textLength + 1;
    return Encryption::EncryptedLength((record + 2) / 3 * 4);
}

} // namespace SerializedResponse

} // namespace warren
