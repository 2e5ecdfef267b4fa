#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Says over its entity that the area behind it is not finished.
class ComingSoonComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
