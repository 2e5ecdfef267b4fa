#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

// Rijndael with 256-bit blocks and keys, in CBC mode. This isn't AES, which has 128-bit blocks, and common libraries
// don't support it.
//
// A block is eight columns of four bytes. Each round substitutes the bytes, shifts the rows, mixes each column and adds
// a key. A lookup table of 256 words combines the substitution and mixing of one byte.
class Rijndael256 {
public:
    static constexpr size_t BlockSize = 32;
    using Block = std::array<uint8_t, BlockSize>;

    explicit Rijndael256(const Block& key);

    // The length of `bytes` must be a multiple of BlockSize.
    void Encrypt(std::string& bytes, const Block& initial) const;
    void Decrypt(std::string& bytes, const Block& initial) const;

private:
    using Keys = std::array<uint32_t, size_t{8} * 15>; // eight columns for each of 14 rounds, and for the start

    Keys _encryption;
    Keys _decryption;
};

} // namespace warren
