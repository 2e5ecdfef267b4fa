#pragma once

namespace warren {

class SceneTransitioner;

// All scenes of the game, by their names.
void AddScenes(SceneTransitioner& transitioner);

} // namespace warren
