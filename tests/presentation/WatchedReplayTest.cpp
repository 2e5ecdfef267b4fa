// A round is the same whoever watches, at whatever pace, from wherever.

#include "InProject.h"
#include "play/ReplayCase.h"

#include "engine/MainLoop.h"
#include "engine/RecordFile.h"
#include "level/LevelDefinition.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/camera/ZBCamera.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

struct Watching {
    float framesPerSecond;
    Vector2 center; // of the view
};

void PlayWatched(Media& media, const ReplayCase& played, const Watching& watching) {
    Scene scene;
    LevelGame game{scene};
    LevelStage stage(game, media);
    MainLoop loop(scene);
    ReplayModule& module = game.Manager().replayModule;
    module.checksStates = true;
    module.onFail.AddForever([](const std::string& message) { FAIL() << message; });

    auto level = std::make_shared<Level>();
    level->theme = played.theme;
    level->StoreLevelDefinition(*played.MakeLevel());
    ASSERT_FALSE(game.Load(level, {.replay = &played.replay}));
    stage.BeginLevel();
    stage.Camera().MoveCameraTo(watching.center, 0);

    DrawList pictures;
    const int lastTick = played.replay.lastGameplayTick.value_or(0);
    LevelView& view = *game.GetScene().Find<LevelView>();
    while (game.Environment().gameplayTick < lastTick && !testing::Test::HasFailure()) {
        // Several ticks a frame could run past the end.
        const float restingSeconds = static_cast<float>(lastTick - game.Environment().gameplayTick) * 0.032f;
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
        for (const Watching& watching : {Watching{20, {3, 3}}, Watching{144, {3, 3}}, Watching{60, {500, 500}}})
            PlayWatched(**media, *played, watching);
        if (HasFailure())
            return;
    }
}

TEST(LevelStage, IsForgottenByTheGameWhenItGoes) {
    const auto media = Media::Load();
    ASSERT_TRUE(media) << media.Error();
    Scene scene;
    LevelGame game{scene};
    std::make_unique<LevelStage>(game, **media).reset();
    EXPECT_FALSE(game.Manager().onSetUpComplete.HasListeners());
    EXPECT_FALSE(game.Environment().onCue.HasListeners());
}

} // namespace
} // namespace warren
