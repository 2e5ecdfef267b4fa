// Simulates a level without a window: for replay checks, level design, benchmarks and pictures.

#include "Arguments.h"
#include "Camera.h"
#include "Report.h"

#include "core/Logger.h"
#include "engine/Console.h"
#include "engine/RecordFile.h"
#include "level/LevelDefinition.h"
#include "level/LevelDrawing.h"
#include "level/LevelPicture.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"
#include "play/MoveList.h"
#include "simulation/TickCosts.h"
#include "simulation/TickLog.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/enemies/FollowComponent.h"

#include <chrono>
#include <cstdio>
#include <map>
#include <stdexcept>

using namespace warren;

namespace {

// Lets a calling script tell input that can't be used from a replay that ran but didn't match.
enum ExitStatus { Ran = 0, Unusable = 2, ReplayFailed = 3 };

// Limits a round when neither --ticks nor a recorded case sets a number.
constexpr int MostTicks = 3000;
constexpr int TicksAfterLastMove = 60;

// Owns one game and plays rounds on it. The order of calls is SetUpCamera, Load, PlayRound, and
// Reset before each further round; the report describes the last round. It keeps references to the
// arguments and the replay, so both must outlive it, and the callbacks hold its address, so it
// must not be moved.
class Simulation {
public:
    Simulation(const Arguments& arguments, const std::optional<Replay>& replay)
        : _arguments(arguments), _replay(replay) {
        ReplayModule& module = _game.Manager().replayModule;
        // States are only checked when there is a replay to compare with or a recording to make.
        module.checksStates = replay || !arguments.recordFile.empty();
        module.logsStates = module.checksStates && arguments.logsEntities;
        // The message ends the loop in PlayRound and decides the exit status. Reset doesn't clear
        // it, so a failure in a warm round is still reported at the end.
        module.onFail.AddForever([this](const std::string& message) { _failure = message; });
        module.onComplete.AddForever([this] { _isReplayOver = true; });
        if (arguments.showsCosts)
            _game.Environment().tickCosts = &_costs;
        _game.Environment().logAddAndRemove = arguments.logsEntities;
        _game.Environment().entityPool->debugLog = arguments.logsEntities;
    }

    // Prepares for taking a picture, if one is wanted. Call it before loading the level.
    std::optional<Failure> SetUpCamera() {
        // Leaves the camera null, and PlayTick then advances the game directly.
        if (_arguments.pictureFile.empty())
            return {};
        Result<std::unique_ptr<Camera>> camera = Camera::SetUp(_game);
        if (!camera)
            return Failure{camera.Error()};
        _camera = std::move(*camera);
        return {};
    }

    std::optional<Failure> Load(const std::shared_ptr<Level>& level) {
        auto failure = _game.Load(level, Options());
        // The display can only begin a level that the game has accepted.
        if (!failure && _camera)
            _camera->BeginLevel();
        return failure;
    }
    // Uses the same options as Load, so every round begins with the same seed and the same replay.
    void Reset() { _game.Manager().ResetEnvironment(Options()); }

    // Plays until the game ends, the replay is over, a state check fails or the tick limit is
    // reached. Without a set number of ticks, it also stops once the player has rested long enough
    // after the last input.
    void PlayRound() {
        // A new list for each round, so that every warm round plays the moves from the start.
        MoveList moves(_arguments.moves);
        const auto begin = std::chrono::steady_clock::now();
        int restingTicks = 0;
        // A warm round may have set this, and the next round would then stop before its first
        // tick.
        _isReplayOver = false;
        const GameplayManager& manager = _game.Manager();
        const LevelEnvironment& environment = _game.Environment();
        while (!manager.gameState->HasEnded() && !_isReplayOver && _failure.empty() &&
               environment.gameplayTick < LastTick()) {
            PlayTick(moves);
            if (_arguments.logsEntities)
                LogPaths();
            // A replay never counts as resting, because its inputs are in neither of these two
            // lists and a pause in it may be followed by more moves.
            const bool isResting = moves.IsOver() && !_replay && _arguments.inputs.AreOver(environment.gameplayTick) &&
                                   _game.IsPlayerAtRest();
            // Only ticks in a row count: after 59 resting ticks, one tick of movement starts the
            // count again from 0.
            restingTicks = isResting ? restingTicks + 1 : 0;
            if (!_arguments.ticks && restingTicks >= TicksAfterLastMove)
                break;
        }
        // The time covers the whole loop, including logged paths and a picture, so these lower the
        // reported speed.
        _seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }

    void PrintCosts() const { std::fputs(_costs.Table().c_str(), stderr); }
    void LogPool() const { _game.Environment().entityPool->LogPoolsSummary(); }
    void PrintReport() { std::puts(Console::ReplaceControlCharacters(Report(_game, _seconds, _failure)).c_str()); }

    const std::string& Failed() const { return _failure; }
    const std::optional<Failure>& PictureFailure() const { return _pictureFailure; }
    const Replay& Recorded() { return _game.Manager().replayModule.FinishRecording(); }

private:
    // Logs the path of each chasing enemy when it changes, with the cost of each cell.
    void LogPaths() {
        for (const LevelEntity* entity : _game.Environment().Movers()) {
            if (!entity->followComponent)
                continue;
            std::string path;
            for (const PathfinderNode& node : entity->followComponent->CurrentPath())
                path += " " + node.coordinate.Description() + " " +
                        std::to_string(entity->followComponent->CurrentCost(node.coordinate));
            // An entity seen for the first time gets an empty text here, so its first path counts
            // as a change.
            std::string& logged = _paths[entity->Description()];
            if (path != logged && !path.empty())
                TickLogInfo(_game.Environment().gameplayTick, *entity->followComponent,
                            entity->Description() + " Path" + path);
            // An empty path is stored though it isn't logged. An enemy that loses its path and
            // finds the same one again is therefore logged twice.
            logged = path;
        }
    }

    // The replay is passed as a pointer to the caller's value, or null without one. The fixed seed
    // 1 makes runs without --seed repeatable.
    GameplayManager::Options Options() const {
        return {.replay = _replay ? &*_replay : nullptr, .randomSeed = _arguments.seed.value_or(1)};
    }

    void PlayTick(MoveList& moves) {
        // A reference, so the comparison below sees the counter as it is after the tick, not
        // before it.
        const int& tick = _game.Environment().gameplayTick;
        _arguments.inputs.BeforeTick(_game);
        moves.BeforeTick(_game);
        if (!_camera)
            return _game.Tick();
        // The camera's loop already advances the game, so calling the game's own Tick as well
        // would play two ticks.
        _camera->Tick();
        if (tick == _arguments.pictureTick)
            _pictureFailure = _camera->TakePicture(_arguments.pictureFile);
    }

    int LastTick() const { return _arguments.ticks.value_or(MostTicks); }

    // The order of the members matters, because they are destroyed from last to first: the camera
    // goes before the game it shows, and the game before the scene and the costs it refers to.
    const Arguments& _arguments;
    const std::optional<Replay>& _replay;
    TickCosts _costs;
    std::map<std::string, std::string> _paths; // last logged path, by the entity's description
    Scene _scene;
    LevelGame _game{_scene};
    std::unique_ptr<Camera> _camera;
    // Starts as a failure, so a round that never reaches the wanted tick is reported without a
    // further check.
    std::optional<Failure> _pictureFailure = Failure{"The round ended before the tick of the picture"};
    std::string _failure;
    bool _isReplayOver = false;
    double _seconds = 0;
};

// Returns the status, so that a caller can report and leave in one statement.
int Fail(const std::string& message) {
    Console::Write(Console::Severity::Error, message);
    return Unusable;
}

int Run(const Arguments& arguments) {
    if (const auto failure = LocalBuilderItemManager::LoadShipped())
        return Fail(failure->message);
    Result<Level> read = ReadLevelFile(arguments.levelFile);
    if (!read)
        return Fail(read.Error());
    const auto level = std::make_shared<Level>(std::move(*read));

    // Declared before the simulation, which refers to it until the end.
    std::optional<Replay> replay;
    if (!arguments.replayFile.empty()) {
        Result<Replay> stored = ReadRecord<Replay>(arguments.replayFile);
        if (!stored)
            return Fail(stored.Error());
        replay = std::move(*stored);
    }

    Simulation simulation(arguments, replay);
    if (const auto failure = simulation.SetUpCamera())
        return Fail(failure->message);
    if (const auto failure = simulation.Load(level))
        return Fail(arguments.levelFile + ": " + failure->message);
    // Comes after loading, so a level that the game refuses is reported instead of printed.
    if (arguments.showsText) {
        std::puts(LevelPicture(**level->LoadLevelDefinition()).c_str());
        return Ran;
    }

    // With --warm 2 three rounds are played, and the reported time is that of the third alone.
    for (int i = 0; i < arguments.warmRounds; ++i) {
        simulation.PlayRound();
        simulation.Reset();
    }
    simulation.PlayRound();
    // The recording is written before any failure of the picture or the replay is looked at, so it
    // exists even then.
    if (!arguments.recordFile.empty()) {
        if (const std::error_code error = Files::Write(arguments.recordFile, ToJson(simulation.Recorded())))
            return Fail(arguments.recordFile + ": " + error.message());
    }
    if (!arguments.pictureFile.empty() && simulation.PictureFailure())
        return Fail(simulation.PictureFailure()->message);
    if (arguments.logsEntities)
        simulation.LogPool();
    simulation.PrintCosts();
    simulation.PrintReport();
    // The report has been printed by now, so a failed replay still shows where it stopped.
    return simulation.Failed().empty() ? Ran : ReplayFailed;
}

} // namespace

int main(int count, char** words) {
    return RunProgram(SimulateUsage, count, words,
                      [](CommandLine line) { return Run(ReadArguments(std::move(line))); });
}
