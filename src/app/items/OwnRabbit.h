#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

namespace warren {

// Shows the player's own rabbit in the child "figure". Used on rows with a message, for example that a list is empty.
class OwnRabbit final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override { _equipped = {}; }

private:
    Subscription _equipped;
};

} // namespace warren
