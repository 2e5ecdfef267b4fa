#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

namespace warren {

// On a row that tells the player something, that there is nothing yet say: he hears it from his own rabbit, which
// stands where the row has its "figure".
class OwnRabbit final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override { _equipped = {}; }

private:
    Subscription _equipped;
};

} // namespace warren
