#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "level/Price.h"

namespace warren {

// One of the amounts that the player can give the builder of a level.
class TipToggle final : public Component {
public:
    Price price;

    // Shows the amount, in red if the player can't afford it.
    void Configure(Price tip);

    void OnStart() override;

private:
    Subscription _earned;
};

} // namespace warren
