#pragma once

#include "presentation/ViewComponent.h"

#include <vector>

namespace warren {

class FigureComponent;

// A tree leans away from a rabbit that burns beside it.
class TreeComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void OnShow() override { _lean = 0; }
    void Animate(float seconds) override;

private:
    float WantedLean();

    FigureComponent* _figure = nullptr;
    std::vector<LevelEntity*> _near;
    float _lean = 0; // degrees clockwise
};

} // namespace warren
