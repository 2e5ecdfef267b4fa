#pragma once

#include "engine/Event.h"
#include "level/Replay.h"
#include "level/UserLevelReplay.h"

#include <string>
#include <vector>

namespace warren {

class GameplayManager;

// Records the player's moves in a round, or plays a recorded round.
class ReplayModule {
public:
    enum class ReplayState { None, Recording, Playing };

    // Whether state hashes are recorded and compared. Otherwise a replay fails only if the round doesn't end.
    bool checksStates = false;

    // Whether to log the full state at each input, to find out where two rounds begin to differ.
    bool logsStates = false;

    // Must be false while something other than the player moves the rabbit.
    bool recordsMoves = true;

    // Ticks between recorded state hashes.
    int hashCheckTickInterval = 60;

    // Raised when a replay has to stop because of an error, which the argument describes. The player then controls the
    // rest of the round.
    Event<const std::string&> onFail;
    Event<> onComplete;

    // The replay that is being recorded or played. It stays here until the next one begins.
    Replay replay;

    // All rounds since the level was opened that have at least one move. They are sent to the backend when the
    // player leaves the level.
    std::vector<UserLevelReplay> sessionReplays;

    explicit ReplayModule(GameplayManager& manager) : _manager(manager) {}

    ReplayState GetState() const { return _state; }
    bool IsPlaying() const { return _state == ReplayState::Playing; }

    void PrepareRound() { _ticksUntilHashCheck = 0; }
    void BeginRecording(int randomSeed);
    void BeginPlaying(const Replay& played);
    // Stops recording or playing, and also the hint, if there is one.
    void Stop();

    // Ends the recording in the middle of a round. A later replay of this recording ends at the current tick.
    const Replay& FinishRecording();

    // Call this before each tick. Records the player's move, or plays the replay's move for this tick, and records or
    // compares the state hash. Returns false if the replay has failed, which stops it.
    bool BeforeUpdate();
    void AfterUpdate();

    void OnRoundEnd();

private:
    void LogState(const std::string& message) const;
    void Fail(const std::string& message);
    void Complete();
    bool ShouldRecordInput() const;
    void RecordInput();
    bool QueueMoveForReplayInput(const Replay::Input& input);
    bool ReplayCheckHash();
    bool IsPlayerAlive() const;
    bool IsOutOfInputs() const;
    int32_t StateHash() const;
    void AppendSessionReplay();

    GameplayManager& _manager;
    ReplayState _state = ReplayState::None;
    int _ticksUntilHashCheck = 0;
    int _lastGameplayTick = 0;
};

} // namespace warren
