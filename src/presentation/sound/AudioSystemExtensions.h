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
// One of them, each as likely as the others; nothing when there is none.
void PlayRandomOneOffSoundEffect(const LevelEntity& entity, std::span<const std::string> clips);

// The caller gives the voice back to RemoveAudioSource. In a level it is none: all who loop the clip share one.
SoundVoice PlayLoopingSoundEffect(const LevelEntity& entity, std::string_view clip);
void RemoveAudioSource(const LevelEntity& entity, std::string_view clip, SoundVoice voice);

} // namespace AudioSystemExtensions

} // namespace warren
