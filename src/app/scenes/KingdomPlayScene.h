#pragma once

#include "app/LevelPlay.h"
#include "app/loading/ISceneReadyProvider.h"
#include "app/modals/SystemModals.h"
#include "app/scenes/PulloutMenuScene.h"
#include "backend/records/PlayLevel.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

// Where the game's own levels are played, one after the other. The next one is fetched while the player still enjoys
// the win.
class KingdomPlayScene final : public PulloutMenuScene, public ISceneReadyProvider {
public:
    void LoadLevel(const PlayLevelResponse& response);

    const std::string& LevelId() const { return _level->id; }
    LevelPlay& Play() { return *_play; }

    float PercentComplete() const override { return _level ? 1 : 0; }
    void OnCreate() override;
    void OnDestroy() override { _play.reset(); }

private:
    void OnPulloutMenuWillDisplay() override { _play->SetPaused(true); }
    void OnPulloutMenuDismissed() override { _play->SetPaused(false); }
    void OnRoundEnded(const RoundResult& result);
    Routine PlayNextLevel();
    Task<std::optional<Trouble>> FetchLevel(std::string levelId);

    std::unique_ptr<LevelPlay> _play;
    std::shared_ptr<const Level> _level;
    std::optional<PlayLevelResponse> _next;
    bool _isWinSeen = false;
};

} // namespace warren
