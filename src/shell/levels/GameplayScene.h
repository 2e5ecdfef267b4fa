#pragma once

#include "shell/levels/LevelPlay.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/menu/PulloutMenuScene.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

class LevelMessages;

// Where a level is played: it shows the level, holds it still while the menu is open, and says what becomes of a round
// that has ended. The menu, the level and its scene go together.
//
// Whoever overrides a hook that isn't empty here calls it first.
class GameplayScene : public PulloutMenuScene, public ISceneReadyProvider {
public:
    bool isGameplayPauseAllowed = true; // by the menu

    LevelPlay& Play() const { return *_play; }
    GameplayManager& Manager() const { return _play->Game().Manager(); }
    LevelMessages& Messages() const;
    // Null before there is one.
    const std::shared_ptr<const Level>& GetLevel() const { return _level; }
    std::string LevelId() const { return _level ? _level->id : std::string(); }

    float PercentComplete() const override { return _level ? 1 : 0; }
    void OnCreate() override;
    void OnDestroy() override;

    void Update() override { HoldOrLetGoOn(); }
    void FixedUpdate() override { HoldOrLetGoOn(); }

    void BeginAgain() { OnRoundRestarted(); }

protected:
    // Whether the level stands still: while the menu or a question lies over it, or an answer is awaited that the
    // player can't go on without. This is asked before each tick, so that nobody who opens something has to let the
    // level go on afterwards.
    virtual bool IsHeld() const;

    // The level begins again, and the guide shows how that round was won.
    virtual void BeginHint(const Replay& solution);
    // Behind the curtain, until `Play().Reveal()`. The result says why it can't be played.
    [[nodiscard]] std::optional<Failure> LoadLevel(std::shared_ptr<const Level> level, FoundItems found);
    // Anything else that begins the level again takes the place of this.
    void DelayedReset(FixedSteps delay);

    void OnPulloutMenuDismissed() override;

    virtual void OnRabbitEntityAdded(LevelEntity& /*rabbit*/) {} // the player's
    virtual void OnEnvironmentSetUpComplete() {}                 // also each time the level begins again
    virtual void OnEnvironmentSpawnComplete() {}                 // from now on the rabbit takes moves
    virtual void OnRoundStart() {}
    // Calls the hook for the result.
    virtual void OnRoundEnded(const RoundResult& result);
    virtual void OnRoundWon() {}
    virtual void OnRoundSkipped() {}
    virtual void OnRoundLost(const TileObject* destroyer);
    virtual void OnRoundRestarted();
    virtual void OnSceneWillTransition(const std::string& /*toSceneName*/) {}

private:
    void HoldOrLetGoOn() { _play->SetPaused(IsHeld()); }

    std::unique_ptr<LevelPlay> _play;
    std::shared_ptr<const Level> _level;
    RoutineHandle _waitingReset;
    Subscription _sceneWillTransition;
};

} // namespace warren
