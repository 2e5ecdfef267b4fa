#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <optional>

namespace warren {

class RotatingSawComponent;

// Draws a rod below its saw, wherever that is. A rod gets the saw when it joins a level. One that doesn't stand there
// yet is seen with its saw all the same: on a card, and in the hand of whoever builds.
class SawOnRodDisplay final : public ViewComponent {
public:
    void OnShow() override;
    void Draw(DrawList& list) override;
    void OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) override;

private:
    const RotatingSawComponent* _rod = nullptr;
    std::optional<Rig> _saw; // none in a level
};

} // namespace warren
