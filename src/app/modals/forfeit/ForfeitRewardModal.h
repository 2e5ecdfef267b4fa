#pragma once

#include "ui/panels/ModalDisplayer.h"

#include <functional>

namespace warren {

// Asks for confirmation before the player skips a level that has an unclaimed reward.
class ForfeitRewardModal final : public Modal {
public:
    // An empty action hides its button: not every level has a hint.
    void Configure(std::function<void()> useHint, std::function<void()> skip);
};

} // namespace warren
