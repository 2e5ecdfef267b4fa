#pragma once

#include "app/community/BuilderBanner.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "app/modals/win/WinLevelModal.h"

#include <functional>
#include <string>

namespace warren {

// Where levels of other players are played: one in each scene. After a win the player says how he liked it, and the
// next one of the same sort follows.
class CommunityPlayScene final : public ZBPGameplayScene {
public:
    std::string levelFilter; // which sort

    bool LoadLevel(const PlayLevelResponse& response) override;
    void RestartButtonPressed() override;

    void OnCreate() override;

private:
    std::string_view HudTemplate() const override { return "community_play_hud"; }
    std::string LobbyRealmId() const override;
    void OnPulloutMenuDismissed() override;
    void OnEnvironmentSetUpComplete() override;
    void OnRoundStart() override;
    void OnRoundWon() override;
    void OnRoundSkipped() override;
    void OnSceneWillTransition(const std::string& toSceneName) override;

    void SkipButtonPressed();
    void DisplayForfeitRewardModal();
    void CopyLink() const;
    Routine CelebrateWin();
    Routine GoOnAfterSkip();
    void DisplayWinLevelModal();
    // What the player chose there is sent first.
    Routine LeaveWinModal(std::function<void()> goOn);
    void PlayAgain();

    Ref<BuilderBanner> _builderBanner;
    Ref<WinLevelModal> _winModal;
    bool _returnsToWinModal = false; // from the menu
};

} // namespace warren
