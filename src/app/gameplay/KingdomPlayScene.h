#pragma once

#include "app/community/LevelDropClaims.h"
#include "app/gameplay/KingdomProgressDisplay.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/records/Progress.h"
#include "shell/modals/SystemModals.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class PackCard;
class WinRewards;

// Where the game's own levels are played. A win leads to the next one, which is fetched while the player still enjoys
// it; the last level of a pack has a present first.
class KingdomPlayScene final : public ZBPGameplayScene {
public:
    bool LoadLevel(const PlayLevelResponse& response) override;
    void OnCreate() override;
    void Update() override;

private:
    std::string_view HudTemplate() const override { return "kingdom_play_hud"; }
    void OnEnvironmentSpawnComplete() override;
    void OnRoundWon() override;
    void OnRoundSkipped() override;
    void Stay() override;
    void RestartButtonPressed() override;
    std::string Title() const override;

    void FlashSlowTimeButton();
    void KeepWinnerAboveCard() const;
    void MarkLevel(ProgressState state);
    Routine LeaveLevel(Seconds celebration);
    // Shorter for whoever wants to begin again.
    Routine Celebrate(Seconds duration);
    // Until he goes on himself, or so long.
    Routine WaitForPlayer(std::optional<Seconds> duration);
    // Longer for whoever has left gold behind, or may want to see the kingdom or a market.
    Routine ChooseWayOn(bool offersKingdom);
    void OfferNext();
    void OfferMarket();
    // At the market behind the level.
    const EncounterOffer* FindAffordable() const;
    // Whether he has wished to, and does.
    bool BeginsAgain();
    // If with the win all of its realm is won, or all its gold found.
    Routine BidFarewell(std::string packId);
    Routine TakePresents(std::string packId);
    Routine EnterNextLevel();
    Routine OfferPackReward(std::string packId);
    Routine UntilWinIsSeen();
    Routine OfferRewards(std::vector<InventoryRewards::Reward> rewards, std::string_view headerTerm);
    // The one behind which he was has got a gem, and another may open.
    Task<std::optional<Trouble>> SeeKingdom();
    void DisplayKingdomCompleteModal(bool hasWonKingdom);
    Routine PlayCommunityLevel();
    Routine SeeOtherPortals();
    Routine CreateLevel();
    Task<std::optional<Trouble>> FetchPackProgress(std::string packId);
    Task<std::optional<Trouble>> FetchLevel(std::string levelId);

    Ref<KingdomProgressDisplay> _packProgress;
    Ref<PackCard> _packCard; // once it is won
    LevelDropClaims* _drops = nullptr;
    WinRewards* _rewards = nullptr;
    std::optional<PlayLevelResponse> _next;
    std::optional<Encounter> _market; // behind the level
    bool _isNewToPlayer = false;
    bool _isGoldLeft = false;       // where he has won
    bool _hasFoundLastGold = false; // where he had won before
    bool _wantsToBeginAgain = false;
    bool _wantsToSeeKingdom = false;
    bool _wantsToSeeMarket = false;
    bool _wantsToGoOn = false;
    RoutineHandle _flashing;
};

} // namespace warren
