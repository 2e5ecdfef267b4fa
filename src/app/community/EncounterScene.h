#pragma once

#include "app/modals/encounter/EncounterOfferModal.h"
#include "backend/records/Encounter.h"
#include "shell/levels/GameplayScene.h"

#include <functional>
#include <optional>
#include <string_view>

namespace warren {

struct BlockingError;

// A market on the way to a level: what stands there is for sale, and the portal leads on.
class EncounterScene final : public GameplayScene {
public:
    // In the theme of the level that comes next.
    void Begin(const Encounter& encounter, const Level& next, std::function<void()> onContinueToLevel);

    void OnCreate() override;

private:
    void OnEnvironmentSetUpComplete() override;
    void OnRoundEnded(const RoundResult& result) override;

    std::optional<Encounter::Offer>& OfferOf(std::string_view itemClass);
    LevelEntity* GetForSaleEntity(std::string_view itemClass) const;
    void UpdateForSaleEntities();
    void UpdateForSaleEntity(std::string_view itemClass, const std::optional<Encounter::Offer>& offer);
    void AddSigns();
    void RemoveFromSale(std::string_view itemClass);
    // For as long as the level is built like this.
    void WhenPlayerTouches(const LevelEntity& entity, std::function<void()> action);

    void DisplayEncounterOfferModal(const std::string& itemClass);
    void OnItemPurchased(const std::string& itemClass);
    Routine OnProductRefreshRequired(std::string offerId);
    Task<std::optional<BlockingError>> RefreshOffer(std::string offerId);
    void ContinueToLevel();

    Encounter _encounter;
    std::function<void()> _onContinueToLevel;
    std::vector<Subscription> _touches;
    RoutineHandle _refreshing;
    Subscription _equipped;
};

} // namespace warren
