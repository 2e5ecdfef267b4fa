#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;

// Draws the paddle of a piston that faces south in front of all that stands further north than the paddle itself.
class SouthPaddleDisplay final : public ViewComponent {
public:
    void OnCreate() override;
    void OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) override;

private:
    FigureComponent* _figure = nullptr;
};

} // namespace warren
