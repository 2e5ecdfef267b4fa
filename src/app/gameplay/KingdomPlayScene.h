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

// Plays the levels of the kingdom. After a win, the next level follows. After the last level of a pack, the player
// first gets a reward.
class KingdomPlayScene final : public ZBPGameplayScene {
public:
    bool LoadLevel(const PlayLevelResponse& response) override;
    void OnCreate() override;

private:
    std::string_view HudTemplate() const override { return "kingdom_play_hud"; }
    void OnEnvironmentSpawnComplete() override;
    void OnRoundWon() override;
    void OnRoundSkipped() override;
    void Stay() override;

    void OfferSkip();
    void ReportMissingBackend() const;
    bool ShouldDisplayCreateAccountModal() const;
    bool ShouldFlashSlowTimeButton() const;
    void MarkLevel(ProgressState state);

    // Leaves a level that is won or skipped: hands out its rewards, then loads the next level.
    Routine LeaveLevel(Seconds celebration);
    // Returns once the player has taken the rewards.
    Routine OfferRewards(std::vector<InventoryRewards::Reward> rewards, std::string_view headerTerm);
    Task<std::optional<BlockingError>> FetchPackProgress(std::string packId);
    Task<std::optional<BlockingError>> LoadNextLevel();
    void DisplayKingdomCompleteModal();
    Routine PlayCommunityLevel();
    Routine CreateLevel();

    Ref<KingdomProgressDisplay> _packProgress;
    LevelDropClaims* _drops = nullptr;
    RoutineHandle _flashing;
};

} // namespace warren
