#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Shows the message "Coming Soon!" above an entity that leads to an unfinished area.
class ComingSoonComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
