#pragma once

namespace warren {

class PulloutMenuScene;

// Fetches the player's quests and shows them in a modal.
namespace Quests {

// Shows the quests over the scene, or over the menu if that is open.
void Display(PulloutMenuScene& scene);

} // namespace Quests

} // namespace warren
