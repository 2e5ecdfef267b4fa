#pragma once

namespace warren {

class NotificationPanel;
struct BuilderContext;
struct Level;

// One of the game's own comes to players with the pack that it stands in.
bool DoPlayersHave(const Level& level);

// Tells the player, for as long as he builds and tries a level, what is to be done before others can play it as he sees
// it.
void ShowNextStep(NotificationPanel& panel, const BuilderContext& visit, int goldCount);

} // namespace warren
