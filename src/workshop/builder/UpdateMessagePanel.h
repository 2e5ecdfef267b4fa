#pragma once

namespace warren {

class NotificationPanel;
struct Level;

// Shows what is missing before the level can be published, or that it is published.
void UpdateMessagePanel(const Level& level, int goldCount, NotificationPanel& panel);

} // namespace warren
