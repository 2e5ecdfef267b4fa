#pragma once

namespace warren {

class PulloutMenuScene;

// The player's quests, as the backend has them now.
namespace Quests {

// Over the scene, or over its menu while that is open.
void Display(PulloutMenuScene& scene);

} // namespace Quests

} // namespace warren
