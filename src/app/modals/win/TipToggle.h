#pragma once

#include "engine/Component.h"
#include "level/Price.h"

namespace warren {

// What the builder of a level may be given: one of several sums.
class TipToggle final : public Component {
public:
    Price price;

    // Shows the sum.
    void Configure(Price tip);
};

} // namespace warren
