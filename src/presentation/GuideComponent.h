#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Who shows the way waits where the rabbit comes to stand: he makes room for it, or its player wouldn't see it.
class GuideComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
