#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;

// Puts the crown that a character wears on its head, so that one sees which element it carries.
class WornCrownComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void Draw(DrawList& list) override;

private:
    FigureComponent* _figure = nullptr;
};

} // namespace warren
