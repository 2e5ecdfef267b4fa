#include "workshop/builder/NextStep.h"

#include "level/Level.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <string>

namespace warren {

void ShowNextStep(NotificationPanel& panel, const Level& level, int goldCount, bool isChanged) {
    constexpr int GoldOfLevel = 3;
    if (level.IsPublished() && level.IsValidated() && !isChanged)
        return panel.DisplaySuccessTerm("Builder/LEVEL_PUBLISHED");
    if (goldCount == GoldOfLevel)
        return panel.DisplayInfoTerm("Builder/BEAT_TO_PUBLISH");
    panel.DisplayInfoTerm("Builder/PLACE_GOLD");
    panel.Text().SetParam("COUNT", std::to_string(goldCount));
}

} // namespace warren
