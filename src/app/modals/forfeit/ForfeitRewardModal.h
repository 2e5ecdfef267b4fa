#pragma once

#include "ui/panels/ModalDisplayer.h"

#include <functional>

namespace warren {

// Asks before a level is skipped whose reward then stays behind.
class ForfeitRewardModal final : public Modal {
public:
    // A level without a hint has no button for it.
    void Configure(std::function<void()> useHint, std::function<void()> skip);
};

} // namespace warren
