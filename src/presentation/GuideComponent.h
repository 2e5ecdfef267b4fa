#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Moves the guide of a hint aside when the rabbit comes near. The guide waits where the rabbit's move will end, and
// would otherwise cover the rabbit.
class GuideComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
