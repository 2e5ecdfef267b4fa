#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Moves the guide of a hint aside when the rabbit comes near. He waits where the rabbit will end its
// move, and would cover it.
class GuideComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
