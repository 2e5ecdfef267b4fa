#pragma once

#include "app/community/BuilderBanner.h"
#include "app/community/LevelDropClaims.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "app/modals/win/WinLevelModal.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

class PlayAids;

// Plays a level that another player has built. After a win the player can rate it, and another level of the same filter
// follows in a new scene.
class CommunityPlayScene final : public ZBPGameplayScene {
public:
    std::string levelFilter; // the kind of levels, such as "recommended"

    bool LoadLevel(const PlayLevelResponse& response) override;
    void RestartButtonPressed() override;

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::string_view HudTemplate() const override { return "community_play_hud"; }
    std::string LobbyRealmId() const override;
    void OnPulloutMenuWillDisplay() override;
    void OnPulloutMenuDismissed() override;
    void OnRoundStart() override;
    void OnRoundWon() override;
    void OnRoundSkipped() override;

    void ShowSourceOfLevels();
    void SkipButtonPressed();
    void DisplayForfeitRewardModal();
    void ToggleInfo();
    void CopyLink() const;
    Routine CelebrateWin();
    Routine LeaveSkippedLevel();
    void DisplayRewards();
    Routine EndWin();
    void DisplayWinLevelModal();
    void ArrangeAround(bool isWinModalShown);
    // Sends the choices made in the win modal, then calls `goOn`.
    Routine LeaveWinModal(std::function<void()> goOn);
    Routine OpenKingdomLobby();
    void ResetGameplayFromModal();

    Ref<BuilderBanner> _builderBanner;
    Ref<WinLevelModal> _winModal;
    LevelDropClaims* _drops = nullptr;
    PlayAids* _aids = nullptr;
    std::optional<WinLevelModal::Choices> _choices; // made in the win modal; empty once the backend has them
    bool _isWinModalInterrupted = false;            // closed so that the menu could open; shown again afterwards
    bool _hasDisplayedPullout = false;
};

} // namespace warren
