#pragma once

namespace warren {

class NotificationPanel;
struct Level;

// Shows what is to be done before others can play the level, or that they can.
void UpdateMessagePanel(const Level& level, int goldCount, NotificationPanel& panel);

} // namespace warren
