#pragma once

#include "engine/Reproducible.h"

#include <cstdint>
#include <string_view>

namespace warren {

// Combines the hash codes of a record's members. Their order matters.
class MemberHash {
public:
    MemberHash& Add(int32_t memberHash) {
        _hash = _hash * 7 + static_cast<uint32_t>(memberHash);
        return *this;
    }
    MemberHash& Add(std::string_view text) { return Add(text.empty() ? 0 : StringHash(text)); }

    int32_t Value() const { return static_cast<int32_t>(_hash); }

private:
    uint32_t _hash = 13;
};

} // namespace warren
