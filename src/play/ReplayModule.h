#pragma once

#include "engine/Event.h"
#include "level/Replay.h"
#include "level/UserLevelReplay.h"

#include <string>
#include <vector>

namespace warren {

class GameplayManager;

// Writes down what the player does in a round, or plays such a record back in the player's stead.
class ReplayModule {
public:
    enum class ReplayState { None, Recording, Playing };

    // Whether states are recorded and compared. Without that a replay only fails when it leads nowhere.
    bool checksStates = false;

    // Whether the log follows the states from input to input: there one sees where two rounds part.
    bool logsStates = false;

    // The player's own; something else may move the rabbit, too.
    bool recordsMoves = true;

    // Between recorded states.
    int hashCheckTickInterval = 60;

    // With what went wrong. The round goes on under the player's control.
    Event<const std::string&> onFail;
    Event<> onComplete;

    // What is recorded or played back; it stays when that ends.
    Replay replay;

    // The rounds since the level was opened that had a move in them; who leaves the level posts them.
    std::vector<UserLevelReplay> sessionReplays;

    explicit ReplayModule(GameplayManager& manager) : _manager(manager) {}

    ReplayState GetState() const { return _state; }
    bool IsPlaying() const { return _state == ReplayState::Playing; }

    void PrepareRound() { _ticksUntilHashCheck = 0; }
    void BeginRecording(int randomSeed);
    void BeginPlaying(const Replay& played);
    // The hint that shows it ends too.
    void Stop();

    // Ends the record of a round that goes on; it will be played back up to here.
    const Replay& FinishRecording();

    // Before the level advances: records the player's move, or plays the one of this tick, and looks after the states.
    // False when playback failed, which ends it.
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
