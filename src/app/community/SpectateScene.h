#pragma once

#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/records/UserLevelSession.h"

#include <vector>

namespace warren {

// Replays the recorded rounds of another player's session, one after the other, and then the next session.
class SpectateScene final : public ZBPGameplayScene {
public:
    // Shows this session, then random sessions of any player and level.
    void Watch(const LevelSessionResponse& session);
    // Shows the recorded sessions of the level again and again.
    void Watch(const Level& level, std::vector<UserLevelSession> sessions);

    void RestartButtonPressed() override {}

    void OnCreate() override;

private:
    std::string_view HudTemplate() const override { return "spectate_hud"; }
    std::string LobbyRealmId() const override;
    LevelView::Outfit RabbitsOutfit() const override;
    bool IsHeld() const override;
    void OnRabbitEntityAdded(LevelEntity& rabbit) override;
    void OnEnvironmentSetUpComplete() override;
    void OnRoundEnded(const RoundResult& result) override;

    bool ShowSession();
    void ShowPlayerName() const;
    void TakeReplay();
    void MoveRabbitToRecordedStart();
    void ListenToPortals();
    void ShowName(const LevelEntity& portal) const;
    void ReplayDidFail(const std::string& message);
    void GoOnIn(FixedSteps delay);
    void OnReplayComplete();
    void ChangeSession(bool isSkip);
    Routine ShowNextSession(bool isSkip);
    Task<std::optional<RequestFailureInfo>> FetchNextSession(bool isSkip);

    LevelSessionResponse _watched;
    size_t _replayIndex = 0;
    std::vector<UserLevelSession> _sessions; // empty while random sessions are shown
    size_t _sessionIndex = 0;
    bool _isFailureShown = false; // the last fetch failed, and the player has seen the error
    RoutineHandle _goingOn;
    RoutineHandle _changing;
    std::vector<Subscription> _portals;
};

} // namespace warren
