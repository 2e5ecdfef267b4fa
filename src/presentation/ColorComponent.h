#pragma once

#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

namespace warren {

// Tints an entity by its state: what burns chars until nothing is left of it, what is frozen is blue.
class ColorComponent final : public ViewComponent {
public:
    void OnShow() override { _color = White; }
    void Animate(float seconds) override;

private:
    Color _color = White;
};

} // namespace warren
