#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Marks an unfinished area.
class ComingSoonComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
