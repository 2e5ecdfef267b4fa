#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;
struct RigAnimation;

// Closes a figure's eyes for a moment every few seconds, whatever else it does. Stands after its FigureComponent.
class BlinkComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;

private:
    void Wait();

    FigureComponent* _figure = nullptr;
    float _untilBlink = 0; // in seconds; negative for how long the eyes have been closing
};

} // namespace warren
