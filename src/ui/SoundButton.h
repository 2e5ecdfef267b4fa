#pragma once

#include "ui/ButtonToggleListener.h"

#include <string>

namespace warren {

// Plays a sound and a short vibration when its button is pressed or its toggle is switched on, and another sound when
// the button is released or the toggle switched off. A toggle that is on when it appears is silent.
class SoundButton final : public ButtonToggleListener {
public:
    std::string onSound = "ui_press";
    std::string offSound = "ui_release";

    static const Record<SoundButton>& Settings();

    void OnSubmit() override;

protected:
    bool AppliesOnStart() const override { return false; }
    void DoApplyOn() override { Press(); }
    void DoApplyOff() override { Play(offSound); }

private:
    void Press() const;
    void Play(const std::string& clip) const;
};

} // namespace warren
