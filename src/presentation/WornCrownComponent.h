#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;

// Draws the crown that a character wears on its head, so that the player sees its element.
class WornCrownComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void Draw(DrawList& list) override;

private:
    FigureComponent* _figure = nullptr;
};

} // namespace warren
