#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

// Rijndael with blocks and keys of 256 bits, in CBC mode. It is no AES, whose blocks have 128 bits, and common
// libraries lack it.
//
// A block is eight columns of four bytes. A round replaces each byte, shifts the rows against each other, mixes each
// column and adds a key; a table of 256 words does the replacing and mixing of one byte at once.
class Rijndael256 {
public:
    static constexpr size_t BlockSize = 32;
    using Block = std::array<uint8_t, BlockSize>;

    explicit Rijndael256(const Block& key);

    // The length of `bytes` must be a multiple of the block's.
    void Encrypt(std::string& bytes, const Block& initial) const;
    void Decrypt(std::string& bytes, const Block& initial) const;

private:
    using Keys = std::array<uint32_t, size_t{8} * 15>; // a block's columns for each of 14 rounds and before the first

    Keys _encryption;
    Keys _decryption;
};

} // namespace warren
