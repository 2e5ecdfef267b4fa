#pragma once

#include "level/Theme.h"

#include <string_view>

namespace warren {

class Scene;
class SoundOutput;

// Chooses the music for each scene.
namespace ZBPMusicProvider {

// Plays the music of the scene that has just opened: one piece for all lobbies, one for the market, one for each level
// pack of the kingdom, and a random one of the theme for levels of other players. Other scenes keep the current music.
void PlayDefaultMusic(SoundOutput& sound, const Scene& scene, std::string_view sceneName);

// Does nothing if a piece of this theme is already playing.
void PlayRandomThemedMusic(SoundOutput& sound, Theme theme);

} // namespace ZBPMusicProvider

} // namespace warren
