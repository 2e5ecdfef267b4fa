// Drawing a level must not change the round, at any frame rate and any position of the camera.

#include "InProject.h"
#include "play/ReplayCase.h"

#include "engine/MainLoop.h"
#include "engine/RecordFile.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/camera/ZBCamera.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

struct Watching {
    float framesPerSecond;
    Vector2 center; // centre of the view
};

// Plays a recorded round with the stage and the camera at work, then compares the final state with
// the recorded hash. A tick takes 0.032 seconds, so a frame at 20 frames a second (0.05 s) can
// hold more than one tick, while one at 144 (about 0.007 s) is shorter than a tick.
void PlayWatched(Media& media, const ReplayCase& played, const Watching& watching) {
    Scene scene;
    LevelGame game{scene};
    LevelStage stage(game, media);
    MainLoop loop(scene);
    ReplayModule& module = game.Manager().replayModule;
    module.checksStates = true;
    // FAIL() returns only from this lambda. The loop below therefore asks HasFailure() to stop
    // after the first wrong state.
    module.onFail.AddForever([](const std::string& message) { FAIL() << message; });

    auto level = std::make_shared<Level>();
    level->theme = played.theme;
    level->StoreLevelDefinition(*played.MakeLevel());
    // Load returns an error, so false means success. The game receives a pointer to the replay,
    // which the caller keeps alive until this function returns.
    ASSERT_FALSE(game.Load(level, {.replay = &played.replay}));
    stage.BeginLevel();
    stage.Camera().MoveCameraTo(watching.center, 0);

    DrawList pictures;
    // A replay without a last tick counts as 0 ticks, so the hash is compared without running a
    // frame.
    const int lastTick = played.replay.lastGameplayTick.value_or(0);
    LevelView& view = *game.GetScene().Find<LevelView>();
    while (game.Environment().gameplayTick < lastTick && !testing::Test::HasFailure()) {
        // Limits the last frame, which could otherwise run several ticks too many.
        const float restingSeconds = static_cast<float>(lastTick - game.Environment().gameplayTick) * 0.032f;
        // With one tick left, a frame at 20 frames a second is cut from 0.05 to 0.032 seconds.
        // With two left, the limit is 0.064 and the frame keeps its length.
        loop.RunFrame(std::min(1 / watching.framesPerSecond, restingSeconds));
        view.view = stage.Camera().GetView();
        pictures.Clear();
        view.Draw(pictures);
    }
    EXPECT_EQ(game.StateHash(), played.stateHash) << watching.framesPerSecond << " frames a second";
}

TEST(WatchedReplays, EndAsRecorded) {
    const auto media = Media::Load();
    ASSERT_TRUE(media) << media.Error();
    for (const auto& file : std::filesystem::directory_iterator(InProject("tests/replays"))) {
        SCOPED_TRACE(file.path().filename().string());
        const Result<ReplayCase> played = ReadRecord<ReplayCase>(file.path());
        ASSERT_TRUE(played) << played.Error();
        // The third way of watching looks at (500, 500), far from the other two, so that what is
        // in view can't influence the round.
        for (const Watching& watching : {Watching{20, {3, 3}}, Watching{144, {3, 3}}, Watching{60, {500, 500}}})
            PlayWatched(**media, *played, watching);
        if (HasFailure())
            return;
    }
}

// Creates a level with every kind of object, each with a movement, a rotation, contents and links, even if it doesn't
// support them. Untrusted levels may look like this.
std::shared_ptr<Level> MakeLevelOfEverything(Theme theme) {
    constexpr int Width = 20;
    const std::vector<std::string> names = LocalBuilderItemManager::EntityNames();
    // The division rounds down, and the extra row takes the rest: 45 names need 45 / 20 + 1 = 3
    // rows. For 40 names, the third row stays empty.
    LevelDefinition definition({Width, static_cast<int>(names.size()) / Width + 1}, theme);
    for (size_t i = 0; i < names.size(); ++i) {
        // Fills the rows from left to right; number 27 lands in cell (7, 1).
        const Coordinate cell(static_cast<int>(i) % Width, static_cast<int>(i) / Width);
        const auto thing = std::make_shared<TileObject>(names[i], "thing " + std::to_string(i));
        thing->startCoordinate = cell;
        thing->positionalMovement = PositionalMovement(Coordinate(2, 0));
        thing->rotationalMovement.emplace().speed = 1;
        thing->containedObject = ContainedTileObject("held " + std::to_string(i), names[i]);
        // Each object links to its successor. The last one names an id that doesn't exist, which
        // the game must also survive.
        thing->linkedObjectIds = {"thing " + std::to_string(i + 1)};
        thing->speed = 3;
        const auto ground = std::make_shared<TileObject>("ground", "ground " + std::to_string(i));
        definition.Insert(std::make_shared<Tile>(Tile{cell, {ground, thing}}));
    }
    auto level = std::make_shared<Level>();
    level->theme = theme;
    level->StoreLevelDefinition(definition);
    return level;
}

TEST(LevelStage, ShowsLevelsThatNoBuilderWouldAllow) {
    const auto media = Media::Load();
    ASSERT_TRUE(media) << media.Error();
    // Comes before MakeLevelOfEverything, which takes its names from the same manager.
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    for (const Theme theme : ThemeHelper::AllThemes) {
        Scene scene;
        LevelGame game{scene};
        LevelStage stage(game, **media);
        ASSERT_FALSE(game.Load(MakeLevelOfEverything(theme), {.randomSeed = 1}));
        stage.BeginLevel();
        MainLoop loop(scene);
        DrawList pictures;
        for (int i = 0; i < 60; ++i)
            loop.RunFrame(MainLoop::FixedDelta);
        stage.GetView().Draw(pictures);
        EXPECT_FALSE(pictures.Vertices().empty());
    }
}

TEST(LevelStage, RemovesItsListenersFromTheGame) {
    const auto media = Media::Load();
    ASSERT_TRUE(media) << media.Error();
    Scene scene;
    LevelGame game{scene};
    // Creates the stage and destroys it at once, while the game lives on. A listener left behind
    // would refer to the destroyed stage at the next event.
    std::make_unique<LevelStage>(game, **media).reset();
    EXPECT_FALSE(game.Manager().onSetUpComplete.HasListeners());
    EXPECT_FALSE(game.Environment().onCue.HasListeners());
}

} // namespace
} // namespace warren
