#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <optional>

namespace warren {

class RotatingSawComponent;

// Draws a rod below its saw. Outside a level, for example on the builder's cards, a rod has no saw entity, so
// the saw is drawn here.
class SawOnRodDisplay final : public ViewComponent {
public:
    void OnShow() override;
    void Draw(DrawList& list) override;
    void OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) override;

private:
    const RotatingSawComponent* _rod = nullptr;
    std::optional<Rig> _saw; // only used outside levels, where the rod has no saw entity
};

} // namespace warren
