/*
 * Checks the weather, the bugs on the ground and the grass that reacts to touch. The fixture adds
 * camera, weather and bugs to the owner of the level view and connects them before a test calls
 * Build. Two tests then run frames and read the particles or bugs, while the last one drives a
 * TriggerAnimation directly, without a level.
 */
#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/weather/BugPopulation.h"
#include "presentation/weather/TriggerAnimation.h"
#include "presentation/weather/WeatherManager.h"

namespace warren {
namespace {

struct WeatherTest : LevelViewFixture {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    WeatherManager& weather = levelView.Owner().AddComponent<WeatherManager>();
    BugPopulation& population = levelView.Owner().AddComponent<BugPopulation>();

    WeatherTest() {
        camera.Watch(levelView, nullptr);
        weather.Watch(levelView, camera);
        population.Watch(levelView, nullptr);
        // Fixes the number of bugs: "R.t" has one empty cell and so gets exactly one.
        population.bugsPerGround = 1;
    }
};

TEST_F(WeatherTest, WeatherStartsAtFullStrengthAndStopsInAPause) {
    Build({"R.."});
    for (const Theme each : ThemeHelper::AllThemes) {
        weather.DisplayWeatherForLevel(each);
        ASSERT_TRUE(weather.CurrentWeatherSystem());
        EXPECT_GT(weather.CurrentWeatherSystem()->Particles().size(), 5);
    }
    game.Manager().Pause();
    // A copy, because a reference would be compared with itself after the frames.
    const Vector2 place = weather.CurrentWeatherSystem()->Particles().front().position;
    RunFrames(10);
    EXPECT_EQ(weather.CurrentWeatherSystem()->Particles().front().position, place);
    weather.DisplayWeatherForLevel(Theme::Universal);
    EXPECT_FALSE(weather.CurrentWeatherSystem());
}

TEST_F(WeatherTest, OnlyMovableEntitiesSquashABug) {
    Build({"R.t"}, {{'t', "tree"}});
    ASSERT_EQ(population.Bugs().size(), 1) << "only empty ground has bugs";
    RunFrames(60);
    EXPECT_FALSE(population.Bugs().front().IsDead());

    // It may take a while until the bug crawls under the rabbit's feet.
    Move("E");
    // Waits for at most 60 * 31 = 1860 frames. The list is tested for emptiness first, since
    // front() needs an element.
    for (int second = 0; second < 60 && !population.Bugs().empty() && !population.Bugs().front().IsDead(); ++second)
        RunFrames(31);
    ASSERT_FALSE(population.Bugs().empty());
    EXPECT_TRUE(population.Bugs().front().IsDead());
    // A dead bug stays in the list for a while before it is removed.
    RunFrames(100);
    EXPECT_TRUE(population.Bugs().empty());
}

TEST_F(WeatherTest, AnimationsOfGrassInterruptEachOther) {
    using State = TriggerAnimation::State;
    const RigData& rig = *media.GetRig("tuft_forest");
    TriggerAnimation grass;
    // Sets the touch, then lets time pass, so the returned state already reflects the change. 0.1
    // seconds leave an animation unfinished, and a whole second completes it.
    const auto after = [&](bool isTouched, float seconds) {
        grass.SetTouched(isTouched);
        grass.Advance(seconds, rig);
        return grass.GetState();
    };
    EXPECT_EQ(after(true, 0.1f), State::AnimatingOn);
    EXPECT_EQ(after(false, 0.1f), State::AnimatingOff);
    EXPECT_EQ(after(true, 0.1f), State::AnimatingOn);
    EXPECT_EQ(after(true, 1), State::On);
    EXPECT_EQ(after(false, 1), State::Off);
}

} // namespace
} // namespace warren
