#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

// What flies past the land hits nobody any more: it fades, so that nobody wonders what comes of it under the buttons at
// the edge of the screen.
class SpentShotComponent final : public ViewComponent {
public:
    void Animate(float seconds) override;
};

} // namespace warren
