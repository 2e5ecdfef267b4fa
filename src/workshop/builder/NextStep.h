#pragma once

namespace warren {

struct Level;
class NotificationPanel;

// Tells the player, for as long as he builds and tries a level, what is to be done before others can play it.
void ShowNextStep(NotificationPanel& panel, const Level& level, int goldCount);

} // namespace warren
