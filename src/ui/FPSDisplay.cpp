/*
 * Smooths the duration of frames and shows its reciprocal: from 0.020 s, a frame of 0.030 s moves
 * the average to 0.021 s, shown as 48 fps.
 */
#include "ui/FPSDisplay.h"

#include "core/FloatExtensions.h"
#include "engine/Scene.h"
#include "ui/Label.h"

namespace warren {

void FPSDisplay::OnCreate() {
    _label = GetComponent<Label>();
}

void FPSDisplay::Update() {
    constexpr float ShareOfNew = 0.1f;
    _frameSeconds += (GetScene().clock.unscaledDelta - _frameSeconds) * ShareOfNew;
    if (_frameSeconds > 0)
        _label->SetText(std::to_string(FloatExtensions::RoundToInt(1 / _frameSeconds)) + " fps");
}

} // namespace warren
