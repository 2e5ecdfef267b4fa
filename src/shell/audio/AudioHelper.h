#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/sound/SoundOutput.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>

namespace warren {

// Sets the volumes that the player has chosen, and plays the sounds of the interface.
class AudioHelper final : public Component {
public:
    // Call this once, before anything else.
    void Use(SoundOutput& sound) { _sound = &sound; }

    // Volumes from 0 to 1, as on the player's slider.
    void SetMusicVolume(float volume);
    void SetSoundFXVolume(float volume);
    // Converts a slider's position to a volume, so that each step sounds like the same change.
    static float VolumeForLinearScale(float volume);

    // Plays a clip at most once per frame, even if many rows or coins request it. `alterPitch` varies its pitch a
    // little. `completion` runs when the sound has ended, and never if it isn't played.
    void PlayUISoundEffect(std::string_view clip, bool alterPitch = true, std::function<void()> completion = {});

    void LateUpdate() override { _playedThisFrame.clear(); }

private:
    Routine AwaitEnd(SoundVoice voice, std::function<void()> completion);

    SoundOutput* _sound = nullptr;
    std::set<std::string, std::less<>> _playedThisFrame;
};

} // namespace warren
