#pragma once

#include "shell/levels/LevelPlay.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

class LevelMessages;

// Base class of the scenes in which a level is played. It shows the level, pauses it while the menu is open, and
// handles the end of a round.
//
// Overrides must call the base class first, unless the hook is empty here.
class GameplayScene : public PulloutMenuScene, public ISceneReadyProvider {
public:
    bool isGameplayPauseAllowed = true; // whether the menu pauses the level

    LevelPlay& Play() const { return *_play; }
    GameplayManager& Manager() const { return _play->Game().Manager(); }
    LevelMessages& Messages() const;
    // Null until a level is loaded.
    const std::shared_ptr<const Level>& GetLevel() const { return _level; }
    std::string LevelId() const { return _level ? _level->id : std::string(); }

    float PercentComplete() const override { return _level ? 1 : 0; }
    void OnCreate() override;
    void OnDestroy() override;

    void Update() override { UpdatePause(); }
    void FixedUpdate() override { UpdatePause(); }

    void BeginAgain() { OnRoundRestarted(); }

protected:
    // Whether the level is paused: while the menu or a modal covers it, or while the player must wait for a response.
    // Checked before each tick, so that no code needs to resume the level.
    virtual bool IsHeld() const;

    // Restarts the level, and lets the guide show how the recorded round was won.
    virtual void BeginHint(const Replay& solution);
    // Loads a level behind the curtain, which opens with `Play().Reveal()`. Returns an error if the level can't be
    // played.
    [[nodiscard]] std::optional<Failure> LoadLevel(std::shared_ptr<const Level> level, FoundItems found);
    // Restarts the level after the delay, unless it is restarted earlier.
    void DelayedReset(FixedSteps delay);

    void OnPulloutMenuDismissed() override;

    virtual void OnRabbitEntityAdded(LevelEntity& /*rabbit*/) {} // called only for the player's own rabbit
    virtual void OnEnvironmentSetUpComplete() {}                 // called at the beginning and after each restart
    virtual void OnEnvironmentSpawnComplete() {}                 // the rabbit accepts moves from now on
    virtual void OnRoundStart() {}
    // Calls the hook for this result, such as OnRoundWon().
    virtual void OnRoundEnded(const RoundResult& result);
    virtual void OnRoundWon() {}
    virtual void OnRoundSkipped() {}
    virtual void OnRoundLost(const TileObject* destroyer);
    virtual void OnRoundRestarted();
    virtual void OnSceneWillTransition(const std::string& /*toSceneName*/) {}

private:
    void UpdatePause() { _play->SetPaused(IsHeld()); }

    std::unique_ptr<LevelPlay> _play;
    std::shared_ptr<const Level> _level;
    RoutineHandle _waitingReset;
    Subscription _sceneWillTransition;
};

} // namespace warren
