#pragma once

#include "engine/Component.h"
#include "engine/sound/SoundOutput.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>

namespace warren {

// The volumes as the player sets them, and the small sounds of the interface.
class AudioHelper final : public Component {
public:
    // Once, before anything else.
    void Use(SoundOutput& sound) { _sound = &sound; }

    // From 0 to 1.
    void SetMusicVolume(float volume);
    void SetSoundFXVolume(float volume);
    // Ears hear ratios: each step of the slider is to change as much as the one before.
    static float GainForLinearScale(float volume);

    // Never quite the same; the same clip once a frame, however many rows or coins want it.
    void PlayUISoundEffect(std::string_view clip);

    void LateUpdate() override { _playedThisFrame.clear(); }

private:
    SoundOutput* _sound = nullptr;
    std::set<std::string, std::less<>> _playedThisFrame;
};

} // namespace warren
