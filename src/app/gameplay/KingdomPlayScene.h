#pragma once

#include "app/gameplay/KingdomProgressDisplay.h"
#include "app/gameplay/ZBPGameplayScene.h"

#include <optional>
#include <string>

namespace warren {

// Where the game's own levels are played. A win leads to the next one, which is fetched while the player still enjoys
// it.
class KingdomPlayScene final : public ZBPGameplayScene {
public:
    bool LoadLevel(const PlayLevelResponse& response) override;

    void OnCreate() override;

private:
    std::string_view HudTemplate() const override { return "kingdom_play_hud"; }
    void OnRoundWon() override;
    void OnRoundSkipped() override;
    Routine PlayNextLevel();
    Task<std::optional<Trouble>> FetchLevel(std::string levelId);
    // Once all levels of a pack are done.
    Routine OfferPackReward(std::string nextLevelId);

    Ref<KingdomProgressDisplay> _packProgress;
    std::optional<PlayLevelResponse> _next;
    bool _isWinSeen = false;
    bool _isRewardTaken = false;
};

} // namespace warren
