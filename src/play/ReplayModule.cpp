#include "play/ReplayModule.h"

#include "core/Logger.h"
#include "play/GameplayManager.h"
#include "simulation/TickLog.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

// How many ticks a round may go on after the end of its replay: five seconds.
constexpr int LastGameplayTickBuffer = 156;

} // namespace

void ReplayModule::BeginRecording(int randomSeed) {
    replay = {};
    replay.randomSeed = randomSeed;
    _state = ReplayState::Recording;
}

void ReplayModule::BeginPlaying(const Replay& played) {
    replay = played;
    _lastGameplayTick = replay.LastGameplayTick();
    _state = ReplayState::Playing;
    LogInfo(*this, "Playing replay: " + replay.ToString());
}

void ReplayModule::Stop() {
    _state = ReplayState::None;
    _manager.hintModule.Stop();
}

const Replay& ReplayModule::FinishRecording() {
    if (_state == ReplayState::Recording) {
        replay.lastGameplayTick = _manager.Environment().gameplayTick;
        Stop();
    }
    return replay;
}

void ReplayModule::LogState(const std::string& message) const {
    const LevelEnvironment& environment = _manager.Environment();
    TickLogInfo(environment.gameplayTick, *this, message + "\n" + environment.StateDescription());
}

void ReplayModule::Fail(const std::string& message) {
    if (checksStates)
        LogState(message);
    Stop();
    onFail.Raise(message);
}

void ReplayModule::Complete() {
    Stop();
    onComplete.Raise();
}

bool ReplayModule::BeforeUpdate() {
    --_ticksUntilHashCheck;
    const int tick = _manager.Environment().gameplayTick;
    if (ShouldRecordInput()) {
        RecordInput();
        return true;
    }
    if (IsPlaying()) {
        if (const Replay::Input* input = replay.GetReplayInput(tick))
            return QueueMoveForReplayInput(*input);
    }

    const bool shouldCheck = IsPlaying() ? replay.GetStateHash(tick) != nullptr : _ticksUntilHashCheck <= 0;
    if (checksStates && _state != ReplayState::None && shouldCheck)
        return ReplayCheckHash();
    if (IsPlaying() && IsOutOfInputs())
        Fail("Out of replay inputs");
    return true;
}

void ReplayModule::AfterUpdate() {
    if (!IsPlaying() || _manager.gameState->HasEnded())
        return;
    const int tick = _manager.Environment().gameplayTick;
    const EndResult endResult = replay.endResult.value_or(EndResult::None);
    const bool wasLeft =
        endResult == EndResult::Restart || endResult == EndResult::Skip || endResult == EndResult::Quit;
    const bool wasRecordedUpToHere = replay.lastGameplayTick && endResult == EndResult::None;
    if (tick == _lastGameplayTick && wasLeft)
        _manager.gameState->End(endResult);
    else if (tick == _lastGameplayTick && wasRecordedUpToHere)
        Complete();
    else if (tick == _lastGameplayTick + LastGameplayTickBuffer)
        Fail("Stuck");
}

bool ReplayModule::ShouldRecordInput() const {
    const LevelEntity* player = _manager.Environment().localPlayer;
    if (_state != ReplayState::Recording || !recordsMoves || !player)
        return false;
    const auto& queued = player->movementComponent->queuedMoveOperation;
    return queued && queued->type == MoveOperation::Type::Move;
}

// Records the move, and the hash of the state before it.
void ReplayModule::RecordInput() {
    const auto& queued = _manager.Environment().localPlayer->movementComponent->queuedMoveOperation;
    replay.RecordInput(queued->tileDirection, _manager.Environment().gameplayTick, StateHash());
    if (logsStates)
        LogState("Recorded input - " + std::string(NameOf(queued->tileDirection)));
}

bool ReplayModule::QueueMoveForReplayInput(const Replay::Input& input) {
    if (!IsPlayerAlive()) {
        Fail("Player died prematurely");
        return false;
    }
    // Starts the round before the hash of its first move is taken, because the start wakes the enemies.
    if (input.tick == replay.FirstInputTick())
        _manager.StartRound();
    if (checksStates && input.stateHash != StateHash()) {
        Fail("State hash is incorrect");
        return false;
    }

    if (logsStates)
        LogState("Playing replay input " + input.Description());
    LevelEntity* player = _manager.Environment().localPlayer;
    MovementComponentExtensions::QueueMoveByEntity(*player, input.direction, player);
    _manager.hintModule.OnInputPlayed();
    return true;
}

bool ReplayModule::ReplayCheckHash() {
    const int tick = _manager.Environment().gameplayTick;
    _ticksUntilHashCheck = hashCheckTickInterval;
    if (!IsPlaying()) {
        replay.RecordStateHash(tick, StateHash());
    } else if (replay.GetStateHash(tick)->stateHash != StateHash()) {
        Fail("State hash is incorrect");
        return false;
    }
    if (logsStates)
        LogState(IsPlaying() ? "Hash check success" : "Recorded state hash");
    return true;
}

bool ReplayModule::IsPlayerAlive() const {
    const LevelEntity* player = _manager.Environment().localPlayer;
    return player && !DestroyComponentExtensions::IsDestroyed(player);
}

// Whether the rabbit is at rest and the round still goes on long after the end of its replay. AfterUpdate() usually
// notices this first. But it isn't called while the level spawns, and so misses the end of a replay that claims to end
// far too early.
bool ReplayModule::IsOutOfInputs() const {
    const LevelEntity* player = _manager.Environment().localPlayer;
    return _manager.Environment().gameplayTick > _lastGameplayTick + LastGameplayTickBuffer &&
           !_manager.gameState->HasEnded() && player && !player->isMoving;
}

// The hash covers only the surroundings of the rabbit, so it is 0 without a rabbit.
int32_t ReplayModule::StateHash() const {
    const LevelEntity* player = _manager.Environment().localPlayer;
    return player ? _manager.Environment().StateHash(*player) : 0;
}

void ReplayModule::OnRoundEnd() {
    const RoundResult& result = _manager.gameState->roundResult;
    // False if the player took over from a hint or from a failed replay, because the recording is incomplete then.
    const bool isWhole = _state != ReplayState::None;
    if (_state == ReplayState::Playing && result.hintUsed && !result.slowTimeUsed &&
        result.endResult == EndResult::Lose) {
        Fail("Player died prematurely");
    } else if (IsPlaying()) {
        Complete();
    } else if (_state == ReplayState::Recording) {
        replay.endResult = result.endResult;
        FinishRecording();
    }
    if (isWhole && !replay.IsEmpty())
        AppendSessionReplay();
}

// Rounds in slow time count as played, but their replays aren't kept, because they don't prove any skill.
void ReplayModule::AppendSessionReplay() {
    const ZBPGameState& state = *_manager.gameState;
    UserLevelReplay& played = sessionReplays.emplace_back(replay, state.roundResult.endResult,
                                                          static_cast<int32_t>(state.goldIndexesFoundThisRound.size()));
    if (state.roundResult.endResult == EndResult::Win)
        played.groundIds.assign(state.playerGroundIdsTouched.begin(), state.playerGroundIdsTouched.end());
    if (state.roundResult.slowTimeUsed)
        played.jsonReplay.clear();
    LogInfo(*this, "Added replay to session " + played.ToString());
}

} // namespace warren
