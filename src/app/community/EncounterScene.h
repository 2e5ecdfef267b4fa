#pragma once

#include "app/modals/encounter/EncounterOfferModal.h"
#include "backend/records/Encounter.h"
#include "shell/levels/GameplayScene.h"

#include <functional>
#include <optional>
#include <string_view>

namespace warren {

struct BlockingError;

// A market on the way to the next level: the rabbit and the ring that stand there are for sale, and the portal leads to
// the level.
class EncounterScene final : public GameplayScene {
public:
    // Builds the market in the theme of `next`. Calls `onContinueToLevel` when the player leaves.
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
    // Calls `action` whenever the player's rabbit touches the entity, until the level is set up again.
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
