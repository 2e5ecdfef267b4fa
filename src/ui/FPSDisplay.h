#pragma once

#include "engine/Component.h"

namespace warren {

class Label;

// Shows the number of frames per second. Uses the template "frame_rate".
class FPSDisplay final : public Component {
public:
    void OnCreate() override;
    void Update() override;

private:
    Label* _label = nullptr;
    float _frameSeconds = 0; // smoothed duration of a frame
};

} // namespace warren
