#pragma once

#include "admin/managers/KingdomContainerScene.h"
#include "admin/managers/KingdomManagerContext.h"
#include "backend/records/Kingdom.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

class Label;

// Edits the kingdom. One page lists the realms, one the packs of a realm, and one the levels of a pack. Changes are
// drafts, which players get when they are published.
//
// The whole kingdom is loaded at the start and again after each change. Each page shows a part of it.
class KingdomManagerScene final : public KingdomContainerScene {
    void OnAdminLoginComplete() override;

    void ReopenLastPage();

    void ShowRealms();
    void ShowPacks(const std::string& realmId);
    void ShowLevels(const std::string& packId);
    void OpenLevel(const std::string& packId, const std::string& levelId);
    void EditLevel(const LevelPack& pack, const Level& level);

    void AddKingdomName(Form& form);
    void ShowStatistics(const std::string& levelId, const Ref<Label>& note);

    std::optional<KingdomManagerContext> _before; // the page to open again once the kingdom is loaded
};

} // namespace warren
