#pragma once

#include "engine/sound/SoundOutput.h"

#include <span>
#include <string>
#include <string_view>

namespace warren {

class LevelEntity;

// Lets view components play the sounds of an entity. If the entity isn't in a level, but in a preview or a menu, its
// sounds are played immediately and at full volume.
namespace AudioSystemExtensions {

void PlayOneOffSoundEffect(const LevelEntity& entity, std::string_view clip);
// Plays one of the clips, chosen at random.
void PlayRandomOneOffSoundEffect(const LevelEntity& entity, std::span<const std::string> clips);

// The caller must pass the result to RemoveAudioSource(). It is empty for an entity in a level, where the
// AudioSystem owns the voice.
SoundVoice PlayLoopingSoundEffect(const LevelEntity& entity, std::string_view clip);
void RemoveAudioSource(const LevelEntity& entity, std::string_view clip, SoundVoice voice);

} // namespace AudioSystemExtensions

} // namespace warren
