#include "shell/audio/AudioHelper.h"

#include "core/SharedRandom.h"

#include <cmath>

namespace warren {

void AudioHelper::SetMusicVolume(float volume) {
    _sound->SetVolume(SoundGroup::Music, GainForLinearScale(volume));
}

void AudioHelper::SetSoundFXVolume(float volume) {
    _sound->SetVolume(SoundGroup::SoundFX, GainForLinearScale(volume));
    _sound->SetVolume(SoundGroup::UI, GainForLinearScale(volume));
}

// 20 ln v decibels.
float AudioHelper::GainForLinearScale(float volume) {
    constexpr float NaturalOfTen = 2.302585f;
    return volume <= 0 ? 0 : std::pow(volume, NaturalOfTen);
}

void AudioHelper::PlayUISoundEffect(std::string_view clip) {
    if (_playedThisFrame.emplace(clip).second)
        _sound->Play(clip, {.group = SoundGroup::UI, .pitch = SharedRandom::Between(0.95f, 1.05f)});
}

} // namespace warren
