/*
 * Chooses the panel's message by the first condition that applies: lobby, published, wrong amount
 * of gold, level still to be beaten. The order matters, because a published level must not be
 * asked for gold.
 */
#include "workshop/builder/UpdateMessagePanel.h"

#include "level/Level.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <string>
#include <string_view>

namespace warren {

void UpdateMessagePanel(const Level& level, int goldCount, NotificationPanel& panel) {
    constexpr int GoldOfLevel = 3;
    constexpr std::string_view Beat = "Builder/BEAT_TO_PUBLISH";
    if (level.isLobby)
        return panel.Dismiss(); // hides the panel, because lobbies need no gold and no win
    if (level.IsPublished())
        return panel.DisplaySuccessTerm("Builder/LEVEL_PUBLISHED");
    // Too much gold also counts as wrong: both 2 and 4 show the request with the current count.
    if (goldCount != GoldOfLevel) {
        panel.DisplayInfoTerm("Builder/PLACE_GOLD");
        return panel.Text().SetParam("COUNT", std::to_string(goldCount));
    }
    // Compared before the new term is displayed, so that the tick sounds when the message changes
    // and not at every update.
    if (const auto& play = MediaOf(panel).playImpact; play && panel.Text().Source() != Beat)
        play(Impact::Tick);
    panel.DisplayInfoTerm(Beat);
}

} // namespace warren
