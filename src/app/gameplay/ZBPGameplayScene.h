#pragma once

#include "app/gameplay/GameplayScene.h"
#include "app/gameplay/UserLevelDataModule.h"
#include "backend/records/PlayLevel.h"

#include <optional>

namespace warren {

// Plays a level as the backend hands it out, and tells the backend of every round: once it has ended, or when the
// player leaves in its midst.
class ZBPGameplayScene : public GameplayScene {
public:
    // Whether the backend gets the rounds when the scene ends, for others to watch.
    bool createSessionEnabled = true;
    std::optional<Coordinate> sessionStartCoordinate; // where a cutscene has left the rabbit

    // False for a level that can't be played; the log says why.
    virtual bool LoadLevel(const PlayLevelResponse& response);

    UserLevelDataModule& LevelData() const { return *_levelData; }

    virtual void RestartButtonPressed() { Play().EndRound(EndResult::Restart); }

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void OnEnvironmentSetUpComplete() override;
    void OnRoundEnded(const RoundResult& result) override;
    void OnRoundRestarted() override;

private:
    void CountRound();
    void KeepSession();
    void Leave();

    UserLevelDataModule* _levelData = nullptr; // stands on the same object
    std::string _userId;
    std::string _sessionId;
    bool _isRoundCounted = true;
};

} // namespace warren
