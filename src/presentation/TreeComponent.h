#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;

// Gives each tree another size, and lets it lean away from a burning rabbit nearby.
class TreeComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;

private:
    float WantedLean() const;

    FigureComponent* _figure = nullptr;
    float _lean = 0; // in degrees, clockwise
};

} // namespace warren
