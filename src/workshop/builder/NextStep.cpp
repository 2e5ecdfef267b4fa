#include "workshop/builder/NextStep.h"

#include "level/Level.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <string>
#include <string_view>

namespace warren {

void ShowNextStep(NotificationPanel& panel, const Level& level, int goldCount, bool isChanged) {
    constexpr int GoldOfLevel = 3;
    if (level.isLobby)
        return panel.Dismiss(); // it needs no gold, and nobody has to beat it
    if (level.IsPublished() && level.IsValidated() && !isChanged)
        return panel.DisplaySuccessTerm("Builder/LEVEL_PUBLISHED");
    if (goldCount == GoldOfLevel) {
        constexpr std::string_view BeatToPublish = "Builder/BEAT_TO_PUBLISH";
        const auto& play = MediaOf(panel).playImpact;
        if (play && panel.Text().Source() != BeatToPublish)
            play(Impact::Tick);
        return panel.DisplayInfoTerm(BeatToPublish);
    }
    panel.DisplayInfoTerm("Builder/PLACE_GOLD");
    panel.Text().SetParam("COUNT", std::to_string(goldCount));
}

} // namespace warren
