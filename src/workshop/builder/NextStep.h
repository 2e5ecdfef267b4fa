#pragma once

namespace warren {

struct Level;
class NotificationPanel;

// Tells the player, for as long as he builds and tries a level, what is to be done before others can play it as he sees
// it. One that he has changed since he won it must be won again.
void ShowNextStep(NotificationPanel& panel, const Level& level, int goldCount, bool isChanged = false);

} // namespace warren
