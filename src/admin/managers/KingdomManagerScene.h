#pragma once

#include "admin/managers/KingdomContainerScene.h"
#include "admin/managers/KingdomManagerContext.h"
#include "backend/records/Kingdom.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

class Label;

// The kingdom from the whole to the single level: a page lists the realms, one the packs of a realm, one the levels of
// a pack. Each is prepared as a draft, and players get what was published.
//
// The kingdom comes as a whole, and again after each change; the pages only show their part of it.
class KingdomManagerScene final : public KingdomContainerScene {
    void OnAdminLoginComplete() override;

    void GoOnWhereHeWas();

    void ShowRealms();
    void ShowPacks(const std::string& realmId);
    void ShowLevels(const std::string& packId);
    void OpenLevel(const std::string& packId, const std::string& levelId);
    void EditLevel(const LevelPack& pack, const Level& level);

    void AddKingdomName(Form& form);
    void ShowStatistics(const std::string& levelId, const Ref<Label>& note);

    std::optional<KingdomManagerContext> _before; // until he is there again
};

} // namespace warren
