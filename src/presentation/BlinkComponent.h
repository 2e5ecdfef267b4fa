#pragma once

#include "presentation/ViewComponent.h"

namespace warren {

class FigureComponent;
struct RigAnimation;

// Closes a figure's eyes for a moment every few seconds, whatever else it does. Must come after the FigureComponent.
class BlinkComponent final : public ViewComponent {
public:
    void OnCreate() override;
    void OnShow() override;
    void Animate(float seconds) override;

private:
    void Wait();

    FigureComponent* _figure = nullptr;
    float _untilBlink = 0; // seconds until the next blink; negative while the eyes are closing
};

} // namespace warren
