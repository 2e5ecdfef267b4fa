#pragma once

#include "level/Theme.h"

#include <string_view>

namespace warren {

class Scene;
class SoundOutput;

// Which music is heard where.
namespace ZBPMusicProvider {

// For whoever has just come to that scene: one music for all lobbies and one for the market, in the kingdom one for
// each level pack, and among the levels of other players any of the theme. Elsewhere what plays goes on.
void PlayDefaultMusic(SoundOutput& sound, const Scene& scene, std::string_view sceneName);

// One that plays already goes on.
void PlayRandomThemedMusic(SoundOutput& sound, Theme theme);

} // namespace ZBPMusicProvider

} // namespace warren
