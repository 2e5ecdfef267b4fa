/*
 * Describes a reward and marks its class, amount and weight as updatable; `dropRate` is unmarked,
 * being a result of the weights.
 */
#include "backend/records/Reward.h"

#include "engine/Record.h"

namespace warren {

template<> Record<Reward> Describe() {
    return {
        {"id", &Reward::id},
        {"name", &Reward::name},
        {"publishedAt", &Reward::publishedAt},
        {"itemClass", &Reward::itemClass, Field::Updatable},
        {"uses", &Reward::uses, Field::Updatable},
        {"dropWeight", &Reward::dropWeight, Field::Updatable},
        {"dropRate", &Reward::dropRate},
    };
}

} // namespace warren
