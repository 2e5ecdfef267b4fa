#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

namespace warren {

// A random reward. Administrators set its amount and probability.
struct Reward {
    std::string id;
    std::string name;
    std::string publishedAt; // ISO 8601; empty until it is published
    std::string itemClass;
    int32_t uses = 0;
    int32_t dropWeight = 0; // relative to the weights of the other rewards
    float dropRate = 0;     // the probability that the backend has calculated from the weights

    bool IsPublished() const { return !publishedAt.empty(); }
};

template<> Record<Reward> Describe();

} // namespace warren
