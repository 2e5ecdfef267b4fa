#pragma once

#include "engine/Event.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

// Shown after the last level of the kingdom. The action button leads to the levels of other players.
class KingdomCompleteModal final : public Modal {
public:
    Event<> onCreateLevelPressed;

    void OnCreate() override;
};

} // namespace warren
