#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;

// No two trees have grown alike, and each leans away from a rabbit that burns beside it.
class TreeComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;

private:
    float WantedLean() const;

    FigureComponent* _figure = nullptr;
    float _lean = 0; // degrees clockwise
};

} // namespace warren
