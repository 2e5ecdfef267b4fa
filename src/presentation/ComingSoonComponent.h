#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Shows a message above its entity: the area behind it isn't finished.
class ComingSoonComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
