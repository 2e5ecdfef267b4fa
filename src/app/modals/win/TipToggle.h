#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "level/Price.h"

namespace warren {

// What the builder of a level may be given: one of several sums.
class TipToggle final : public Component {
public:
    Price price;

    // Shows the sum, in red as long as he has less.
    void Configure(Price tip);

    void OnStart() override;

private:
    Subscription _earned;
};

} // namespace warren
