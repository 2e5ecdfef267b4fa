#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

namespace warren {

// What players can win: administrators decide how much and how often.
struct Reward {
    std::string id;
    std::string name;
    std::string publishedAt; // ISO 8601; empty until it is published
    std::string itemClass;
    int32_t uses = 0;
    int32_t dropWeight = 0; // against that of the others
    float dropRate = 0;     // what the backend makes of the weight

    bool IsPublished() const { return !publishedAt.empty(); }
};

template<> Record<Reward> Describe();

} // namespace warren
