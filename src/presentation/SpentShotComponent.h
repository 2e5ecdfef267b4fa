#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// Fades shots that have flown past the land, because they can't hit anything any more. Otherwise players might look for
// them below the buttons at the edge of the screen.
class SpentShotComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
