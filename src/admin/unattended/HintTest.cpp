/*
 * Gives the hint to a game in a scene of its own as a replay and runs frames of fixed length until
 * the round ends, a failure is reported or the frames run out. A message from the replay takes
 * precedence over the checks at the end.
 */
#include "admin/unattended/HintTest.h"

#include "engine/MainLoop.h"
#include "play/LevelGame.h"

#include <memory>

namespace warren {

namespace {

constexpr int MostFrames = 100'000; // almost an hour of playing, after which the hint counts as stuck

} // namespace

HintTest HintTest::Play(const Level& level, const UserLevelReplay& hint) {
    HintTest test;
    const Replay* solution = hint.GetReplay();
    if (!solution || solution->IsEmpty()) {
        test.failure = "There is no move in it";
        return test;
    }
    Scene scene;
    MainLoop loop(scene);
    LevelGame game(scene);
    GameplayManager& manager = game.Manager();
    manager.hintModule.playerInputDelay = 0; // follows the hint without the delay of a player
    // A message ends the loop below. `test` is declared before the scene and the game, so it
    // outlives this handler.
    manager.replayModule.onFail.AddForever([&test](const std::string& message) { test.failure = message; });
    if (const auto failure = game.Load(std::make_shared<Level>(level), {.replay = solution, .isHint = true})) {
        test.failure = failure->message;
        return test;
    }
    const ZBPGameState& state = *manager.gameState;
    int frames = 0;
    // The count is raised before it is compared, so at most 99,999 frames run.
    while (!state.HasEnded() && test.failure.empty() && ++frames < MostFrames)
        loop.RunFrame(MainLoop::FixedDelta);

    test.gameplayTick = game.Environment().gameplayTick;
    test.groundIds.assign(state.playerGroundIdsTouched.begin(), state.playerGroundIdsTouched.end());
    if (!test.failure.empty())
        return test;
    if (!state.HasEnded())
        test.failure = "Hint got stuck on gameplay tick " + std::to_string(test.gameplayTick);
    else if (state.roundResult.endResult != EndResult::UseHint)
        test.failure = "Did not win";
    else if (state.goldIndexesFoundThisRound.size() != ZBPGameState::GoldCount)
        test.failure = "Did not get 3 gold";
    return test;
}

} // namespace warren
