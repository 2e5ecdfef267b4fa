#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"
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
    static float VolumeForLinearScale(float volume);

    // Plays a clip once a frame at most, however many rows or coins ask for it. `alterPitch` varies it a little. The
    // completion runs when the sound has ended, and never for one that isn't played.
    void PlayUISoundEffect(std::string_view clip, bool alterPitch = true, std::function<void()> completion = {});

    void LateUpdate() override { _playedThisFrame.clear(); }

private:
    Routine AwaitEnd(SoundVoice voice, std::function<void()> completion);

    SoundOutput* _sound = nullptr;
    std::set<std::string, std::less<>> _playedThisFrame;
};

} // namespace warren
