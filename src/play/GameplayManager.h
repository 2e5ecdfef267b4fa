#pragma once

#include "core/Direction.h"
#include "engine/Component.h"
#include "level/Level.h"
#include "play/HintModule.h"
#include "play/ReplayModule.h"
#include "play/SlowTimeModule.h"
#include "play/SyncedUpdateCallback.h"
#include "play/ZBPGameState.h"
#include "simulation/LevelEnvironment.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class EntityPool;
class GameplayControls;

// Plays one level: builds it, advances it with each fixed step, takes the player's moves, and starts and ends rounds.
// A round starts with the player's first move.
class GameplayManager final : public Component {
public:
    struct Options {
        // Plays this instead of the player's moves.
        const Replay* replay = nullptr;
        // The replay shows the player a solution.
        bool isHint = false;
        // Of a round that is recorded; a replay brings its own.
        int randomSeed = 0;
        // What the player found in earlier rounds.
        uint32_t goldFoundMask = 0;
        uint32_t gemFoundMask = 0;
    };

    Event<> onSetUpComplete; // with the level at tick 0, built or reset
    Event<> onSpawnComplete; // from now on the rabbit takes moves
    Event<> onRoundStart;
    Event<> onRoundDecided; // before anything tells of its end: whoever keeps the result loses no win to a crash
    Event<const RoundResult&> onRoundEnded; // one step after the end, when the level has come to rest

    ReplayModule replayModule{*this};
    HintModule hintModule{*this};
    SlowTimeModule slowTimeModule{*this};

    // Whose rabbit the player steers, in levels with several.
    std::string userId;

    // Null before the first level.
    std::shared_ptr<ZBPGameState> gameState;

    // Once, before the first level.
    void UsePool(EntityPool& pool);
    LevelEnvironment& Environment() const { return *_environment; }

    // Both return with the level set up, at tick 0. What was played before leaves no trace.
    void CreateEnvironment(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition,
                           const Options& options);
    void ResetEnvironment(const Options& options);

    // The level as it is before a round, to be edited instead of played. No time passes in it. Whoever changes the
    // definition changes the entities too.
    void EditEnvironment(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition);

    void OnCreate() override;
    // One gameplay tick.
    void FixedUpdate() override;
    // Takes the move that the player asks for in this frame.
    void Update() override;

    bool ShouldAcceptPlayerInput() const;
    // Only when that is so.
    void OnPlayerInput(Direction direction);

    void Pause();
    void Resume();
    bool IsPaused() const { return _isPaused; }
    // Or a hint waits for its guide.
    bool IsStandingStill() const { return _isPaused || hintModule.IsAwaitingPlayerInput(); }
    // Time counts while the round goes on.
    void UpdateRecordingTime() const;

    // Runs at the start of the gameplay tick that comes so many ticks later. A new round drops all callbacks.
    void ScheduleSyncedCallback(int inTicks, std::function<void()> callback);

    bool IsRoundActive() const { return gameState && gameState->isRoundActive; }
    // For a replay: with its first input.
    void StartRound();

private:
    // Of a round. The tick after the player's first move starts it, and a step after its end others are told.
    enum class Stage { Open, Starting, Ending, Ended };

    void PrepareRound(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition,
                      const Options& options);
    void CompleteEnvironmentSetUp(const Options& options);
    void SetLinkedEntities(LevelEntity& entity);
    void OnEntityAdded(LevelEntity& entity);
    void OnEntityDestroyed(const LevelEntity* destroyer, const LevelEntity& entity);
    void ProcessOnSyncedUpdateCallbacks();
    void UpdateEnvironment();
    void MovePlayer();
    void EndRoundIfOver();
    void EndRound();

    LevelEnvironment* _environment = nullptr;
    GameplayControls* _controls = nullptr; // none where nobody plays
    std::vector<SyncedUpdateCallback> _syncedUpdateCallbacks;
    int _randomSeed = 0;
    bool _isPaused = false;
    Stage _stage = Stage::Open;
};

} // namespace warren
