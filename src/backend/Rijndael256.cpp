#include "backend/Rijndael256.h"

#include <algorithm>
#include <bit>
#include <cassert>

namespace warren {

namespace {

constexpr size_t Columns = 8;
using Columns8 = std::array<uint32_t, Columns>;

// The number of columns by which each of the four rows is shifted.
constexpr std::array<size_t, 4> Shifts = {0, 1, 3, 4};

// Multiplies by x in the cipher's finite field.
constexpr uint8_t Double(uint8_t a) {
    return static_cast<uint8_t>(a << 1 ^ (a & 0x80 ? 0x1B : 0));
}

constexpr uint8_t Multiply(uint8_t a, uint8_t b) {
    uint8_t product = 0;
    for (; b; b >>= 1, a = Double(a)) {
        if (b & 1)
            product ^= a;
    }
    return product;
}

constexpr uint32_t Column(uint8_t a, uint8_t b, uint8_t c, uint8_t d) {
    return static_cast<uint32_t>(a) << 24 | static_cast<uint32_t>(b) << 16 | static_cast<uint32_t>(c) << 8 | d;
}

struct Tables {
    std::array<uint8_t, 256> box{};
    std::array<uint8_t, 256> inverseBox{};
    // For each value of a byte in row 0, the column that substitution and mixing make of it. Other rows rotate the
    // result.
    std::array<uint32_t, 256> mixed{};
    std::array<uint32_t, 256> inverseMixed{}; // like `mixed`, but for decryption

    constexpr Tables() {
        // The powers of 3 reach every element except 0, and 0xF6 is the inverse of 3.
        uint8_t element = 1;
        uint8_t inverse = 1;
        do {
            element = Multiply(element, 3);
            inverse = Multiply(inverse, 0xF6);
            uint8_t replaced = 0x63;
            for (int turn = 0; turn < 5; ++turn)
                replaced ^= std::rotl(inverse, turn);
            box[element] = replaced;
        } while (element != 1);
        box[0] = 0x63;

        for (size_t i = 0; i < 256; ++i) {
            const uint8_t s = box[i];
            inverseBox[s] = static_cast<uint8_t>(i);
            mixed[i] = Column(Double(s), s, s, Multiply(s, 3));
        }
        for (size_t i = 0; i < 256; ++i) {
            const uint8_t s = inverseBox[i];
            inverseMixed[i] = Column(Multiply(s, 14), Multiply(s, 9), Multiply(s, 13), Multiply(s, 11));
        }
    }
};

constexpr Tables Table;

uint8_t Byte(uint32_t column, size_t row) {
    return static_cast<uint8_t>(column >> (24 - 8 * row));
}

uint32_t Replaced(uint32_t column) {
    return Column(Table.box[Byte(column, 0)], Table.box[Byte(column, 1)], Table.box[Byte(column, 2)],
                  Table.box[Byte(column, 3)]);
}

Columns8 Load(const void* bytes) {
    const auto* from = static_cast<const uint8_t*>(bytes);
    Columns8 columns;
    for (size_t i = 0; i < Columns; ++i)
        columns[i] = Column(from[4 * i], from[4 * i + 1], from[4 * i + 2], from[4 * i + 3]);
    return columns;
}

void Store(const Columns8& columns, void* bytes) {
    auto* to = static_cast<uint8_t*>(bytes);
    for (size_t i = 0; i < 4 * Columns; ++i)
        to[i] = Byte(columns[i / 4], i % 4);
}

void Add(Columns8& columns, const uint32_t* other) {
    for (size_t i = 0; i < Columns; ++i)
        columns[i] ^= other[i];
}

// Encrypts or decrypts one block. `Step` is 1 for encryption, and Columns - 1 for decryption, which shifts the rows in
// the opposite direction.
template<size_t Step, class Keys>
void Transform(Columns8& state, const Keys& keys, const std::array<uint32_t, 256>& mixed,
               const std::array<uint8_t, 256>& box) {
    const auto from = [&state](size_t column, size_t row) {
        return Byte(state[(column + Shifts[row] * Step) % Columns], row);
    };
    Add(state, keys.data());
    for (size_t round = Columns; round + Columns < keys.size(); round += Columns) {
        Columns8 next;
        for (size_t i = 0; i < Columns; ++i) {
            next[i] = mixed[from(i, 0)] ^ std::rotr(mixed[from(i, 1)], 8) ^ std::rotr(mixed[from(i, 2)], 16) ^
                      std::rotr(mixed[from(i, 3)], 24) ^ keys[round + i];
        }
        state = next;
    }
    Columns8 last;
    for (size_t i = 0; i < Columns; ++i)
        last[i] = Column(box[from(i, 0)], box[from(i, 1)], box[from(i, 2)], box[from(i, 3)]);
    Add(last, keys.data() + keys.size() - Columns);
    state = last;
}

} // namespace

Rijndael256::Rijndael256(const Block& key) {
    const Columns8 first = Load(key.data());
    std::copy(first.begin(), first.end(), _encryption.begin());
    uint8_t roundConstant = 1;
    for (size_t i = Columns; i < _encryption.size(); ++i) {
        uint32_t column = _encryption[i - 1];
        if (i % Columns == 0) {
            column = Replaced(std::rotl(column, 8)) ^ static_cast<uint32_t>(roundConstant) << 24;
            roundConstant = Double(roundConstant);
        } else if (i % Columns == 4) {
            column = Replaced(column);
        }
        _encryption[i] = _encryption[i - Columns] ^ column;
    }

    // The decryption keys are the encryption keys in reverse order. All except the first and the last round are
    // inversely mixed, so that decryption can use the same steps as encryption.
    constexpr size_t LastRound = std::tuple_size_v<Keys> / Columns - 1;
    for (size_t i = 0; i < _decryption.size(); ++i) {
        const size_t round = LastRound - i / Columns;
        const uint32_t column = _encryption[round * Columns + i % Columns];
        _decryption[i] = column;
        if (round == 0 || round == LastRound)
            continue;
        _decryption[i] = 0;
        for (int row = 0; row < 4; ++row)
            _decryption[i] ^= std::rotr(Table.inverseMixed[Table.box[Byte(column, row)]], 8 * row);
    }
}

void Rijndael256::Encrypt(std::string& bytes, const Block& initial) const {
    assert(bytes.size() % BlockSize == 0);
    Columns8 state = Load(initial.data());
    for (size_t i = 0; i < bytes.size(); i += BlockSize) {
        Add(state, Load(&bytes[i]).data());
        Transform<1>(state, _encryption, Table.mixed, Table.box);
        Store(state, &bytes[i]);
    }
}

void Rijndael256::Decrypt(std::string& bytes, const Block& initial) const {
    assert(bytes.size() % BlockSize == 0);
    Columns8 before = Load(initial.data());
    for (size_t i = 0; i < bytes.size(); i += BlockSize) {
        const Columns8 sealed = Load(&bytes[i]);
        Columns8 state = sealed;
        Transform<Columns - 1>(state, _decryption, Table.inverseMixed, Table.inverseBox);
        Add(state, before.data());
        Store(state, &bytes[i]);
        before = sealed;
    }
}

} // namespace warren
