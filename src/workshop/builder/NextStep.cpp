#include "workshop/builder/NextStep.h"

#include "backend/kingdom/KingdomContext.h"
#include "builder/BuilderContext.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <string>
#include <string_view>

namespace warren {

bool DoPlayersHave(const Level& level) {
    return level.IsPublished() && (!level.isKingdom || KingdomContext::Instance().HasLevel(level.id));
}

void ShowNextStep(NotificationPanel& panel, const BuilderContext& visit, int goldCount) {
    constexpr int GoldOfLevel = 3;
    if (visit.level->isLobby)
        return panel.Dismiss(); // it needs no gold, and nobody has to beat it
    if (visit.DoOthersHaveIt())
        return panel.DisplaySuccessTerm(DoPlayersHave(*visit.level) ? "Builder/LEVEL_PUBLISHED"
                                                                    : "Builder/AWAITS_PACK");
    if (visit.IsWon() && !visit.file.empty())
        return panel.Dismiss(); // nobody else will play it
    if (goldCount == GoldOfLevel) {
        // Whoever has won and not published is only asked again after another win.
        const std::string_view next = !visit.IsWon()          ? "Builder/BEAT_TO_PUBLISH"
                                      : visit.isPublishingDue ? "Builder/PLAY_TO_PUBLISH"
                                                              : "Builder/WIN_AGAIN";
        const auto& play = MediaOf(panel).playImpact;
        if (play && panel.Text().Source() != next)
            play(Impact::Tick);
        return panel.DisplayInfoTerm(next);
    }
    panel.DisplayInfoTerm("Builder/PLACE_GOLD");
    panel.Text().SetParam("COUNT", std::to_string(goldCount));
}

} // namespace warren
