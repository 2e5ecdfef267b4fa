#pragma once

#include "engine/sound/SoundOutput.h"

#include <span>
#include <string>
#include <string_view>

namespace warren {

class LevelEntity;

// How what is only drawn makes an entity sound. Outside a level, in a preview or a menu, it is heard at once and at
// full volume.
namespace AudioSystemExtensions {

void PlayOneOffSoundEffect(const LevelEntity& entity, std::string_view clip);
// Plays one of the clips, chosen at random.
void PlayRandomOneOffSoundEffect(const LevelEntity& entity, std::span<const std::string> clips);

// The caller must pass the result to RemoveAudioSource. It is empty in a level, where all entities share a voice.
SoundVoice PlayLoopingSoundEffect(const LevelEntity& entity, std::string_view clip);
void RemoveAudioSource(const LevelEntity& entity, std::string_view clip, SoundVoice voice);

} // namespace AudioSystemExtensions

} // namespace warren
