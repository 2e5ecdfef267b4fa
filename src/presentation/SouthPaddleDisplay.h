#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;

// Sorts the paddle of a piston that faces south by its own position instead of the piston's.
class SouthPaddleDisplay final : public ViewComponent {
public:
    void OnCreate() override;
    void OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) override;

private:
    FigureComponent* _figure = nullptr;
};

} // namespace warren
