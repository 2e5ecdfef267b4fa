#pragma once

#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/records/UserLevelSession.h"

#include <vector>

namespace warren {

// Shows how others play: their rounds from the recorded moves, one after the other, and then those of the next session.
class SpectateScene final : public ZBPGameplayScene {
public:
    // After it come others of anybody, in any level.
    void Watch(const LevelSessionResponse& session);
    // These, over and over.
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
    void SayWhoPlays() const;
    void TakeReplay();
    void BeginWhereThePlayerStood();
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
    std::vector<UserLevelSession> _sessions; // empty when anybody's are shown
    size_t _sessionIndex = 0;
    bool _hasToldWhyAgain = false; // the same session is shown
    RoutineHandle _goingOn;
    RoutineHandle _changing;
    std::vector<Subscription> _portals;
};

} // namespace warren
