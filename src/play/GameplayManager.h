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

// Runs one level: builds it, advances it in each fixed step, takes the player's moves, and starts and ends rounds. A
// round starts with the player's first move.
class GameplayManager final : public Component {
public:
    struct Options {
        // If set, this replay moves the rabbit instead of the player.
        const Replay* replay = nullptr;
        // Whether the replay is a hint that shows the player a solution.
        bool isHint = false;
        // Seed of the random generator. A replay brings its own seed.
        int randomSeed = 0;
        // Which gold and gems the player has found in earlier rounds.
        uint32_t goldFoundMask = 0;
        uint32_t gemFoundMask = 0;
    };

    Event<> onSetUpComplete; // raised when the level has been built or reset, and is at tick 0
    Event<> onSpawnComplete; // raised when the player can begin to move the rabbit
    Event<> onRoundStart;
    Event<> onRoundDecided; // raised first when a round ends, so that a win is saved even if other listeners crash
    Event<const RoundResult&> onRoundEnded; // raised after onRoundDecided, usually in the next fixed step

    ReplayModule replayModule{*this};
    HintModule hintModule{*this};
    SlowTimeModule slowTimeModule{*this};

    // The id of the player. Decides which rabbit the player controls if the level has several.
    std::string userId;

    // Null before the first level.
    std::shared_ptr<ZBPGameState> gameState;

    // Must be called once, before the first level.
    void UsePool(EntityPool& pool);
    LevelEnvironment& Environment() const { return *_environment; }

    // Both functions set up the level. Afterwards the level is at tick 0, and nothing remains from the previous round.
    void CreateEnvironment(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition,
                           const Options& options);
    void ResetEnvironment(const Options& options);

    // Loads a level to be edited in the builder. No time passes in it. Code that changes the definition must
    // also update the entities.
    void EditEnvironment(std::shared_ptr<Level> level, std::shared_ptr<LevelDefinition> definition);

    void OnCreate() override;
    // Runs one gameplay tick.
    void FixedUpdate() override;
    // Takes the move that the player wants to make in this frame.
    void Update() override;

    bool ShouldAcceptPlayerInput() const;
    // Call this only if ShouldAcceptPlayerInput() is true.
    void OnPlayerInput(Direction direction);

    void Pause();
    void Resume();
    bool IsPaused() const { return _isPaused; }
    // Whether the level is paused, or a hint waits for its guide.
    bool IsStandingStill() const { return _isPaused || hintModule.IsAwaitingPlayerInput(); }
    // Starts or stops the clock of the round, which must run only while the round goes on.
    void UpdateRecordingTime() const;

    // Calls the function at the start of the gameplay tick that is `inTicks` from now. A new round
    // drops all pending calls.
    void ScheduleSyncedCallback(int inTicks, std::function<void()> callback);

    bool IsRoundActive() const { return gameState && gameState->isRoundActive; }
    // Called by a replay at its first input. In other rounds, the player's first move starts the round.
    void StartRound();

private:
    // The stages of a round. A move by the player starts the round in the next tick. After the end of the round,
    // onRoundEnded is raised, usually in the next fixed step.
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
    GameplayControls* _controls = nullptr; // null if there is no player input
    std::vector<SyncedUpdateCallback> _syncedUpdateCallbacks;
    int _randomSeed = 0;
    bool _isPaused = false;
    Stage _stage = Stage::Open;
};

} // namespace warren
