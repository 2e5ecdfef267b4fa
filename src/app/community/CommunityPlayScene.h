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

// Where levels of other players are played: one in each scene. After a win the player says how he liked it, and the
// next one of the same sort follows.
class CommunityPlayScene final : public ZBPGameplayScene {
public:
    std::string levelFilter; // which sort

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

    void ShowWhereLevelsComeFrom();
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
    // What the player chose there is sent first.
    Routine LeaveWinModal(std::function<void()> goOn);
    Routine SeeKingdom();
    void ResetGameplayFromModal();

    Ref<BuilderBanner> _builderBanner;
    Ref<WinLevelModal> _winModal;
    LevelDropClaims* _drops = nullptr;
    PlayAids* _aids = nullptr;
    std::optional<WinLevelModal::Choices> _choices; // in the win modal, until the backend has them
    bool _hasWinModalMadeWay = false;               // for the menu
    bool _hasDisplayedPullout = false;
};

} // namespace warren
