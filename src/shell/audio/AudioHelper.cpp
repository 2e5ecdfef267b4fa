/*
 * Turns slider positions into group volumes and plays interface clips. The names of clips played
 * in the current frame are kept in a set that LateUpdate empties, so repeated requests within a
 * frame are dropped.
 */
#include "shell/audio/AudioHelper.h"

#include "core/SharedRandom.h"

#include <cmath>
#include <utility>

namespace warren {

void AudioHelper::SetMusicVolume(float volume) {
    _sound->SetVolume(SoundGroup::Music, VolumeForLinearScale(volume));
}

// The slider for effects also controls the interface sounds.
void AudioHelper::SetSoundFXVolume(float volume) {
    _sound->SetVolume(SoundGroup::SoundFX, VolumeForLinearScale(volume));
    _sound->SetVolume(SoundGroup::UI, VolumeForLinearScale(volume));
}

// Halving `volume`, the position of a slider, makes the sound 14 decibels quieter.
float AudioHelper::VolumeForLinearScale(float volume) {
    // The exponent is the natural logarithm of 10. A slider at 0.5 gives about 0.2, and 1 stays 1.
    constexpr float NaturalOfTen = 2.302585f;
    return volume <= 0 ? 0 : std::pow(volume, NaturalOfTen);
}

void AudioHelper::PlayUISoundEffect(std::string_view clip, bool alterPitch, std::function<void()> completion) {
    if (!_playedThisFrame.emplace(clip).second)
        return;
    const float pitch = alterPitch ? SharedRandom::Between(0.95f, 1.05f) : 1;
    const SoundVoice voice = _sound->Play(clip, {.group = SoundGroup::UI, .pitch = pitch});
    if (completion)
        StartRoutine(AwaitEnd(voice, std::move(completion)));
}

Routine AudioHelper::AwaitEnd(SoundVoice voice, std::function<void()> completion) {
    // Checks once per frame, so the completion can run up to a frame after the sound ends.
    while (_sound->IsAlive(voice))
        co_await NextFrame();
    completion();
}

} // namespace warren
