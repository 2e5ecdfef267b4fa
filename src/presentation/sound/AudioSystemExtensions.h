#pragma once

#include <string_view>

namespace warren {

class LevelEntity;

// How what is only drawn makes an entity sound. Outside a level, in a preview or a menu, it is heard at once and at
// full volume.
namespace AudioSystemExtensions {

void PlayOneOffSoundEffect(const LevelEntity& entity, std::string_view clip);

} // namespace AudioSystemExtensions

} // namespace warren
