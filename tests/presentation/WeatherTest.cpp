#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/weather/BugPopulation.h"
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
        population.bugsPerGround = 1;
    }
};

TEST_F(WeatherTest, ItIsInFullSwingAndStandsStillInAPause) {
    Build({"R.."});
    for (const Theme each : ThemeHelper::AllThemes) {
        weather.DisplayWeatherForLevel(each);
        ASSERT_TRUE(weather.CurrentWeatherSystem());
        EXPECT_GT(weather.CurrentWeatherSystem()->Particles().size(), 5);
    }
    game.Manager().Pause();
    const Vector2 place = weather.CurrentWeatherSystem()->Particles().front().position;
    RunFrames(10);
    EXPECT_EQ(weather.CurrentWeatherSystem()->Particles().front().position, place);
    weather.DisplayWeatherForLevel(Theme::Universal);
    EXPECT_FALSE(weather.CurrentWeatherSystem());
}

TEST_F(WeatherTest, OnlyWhoWalksSquashesABug) {
    Build({"R.t"}, {{'t', "tree"}});
    ASSERT_EQ(population.Bugs().size(), 1) << "only empty ground has bugs";
    RunFrames(60);
    EXPECT_FALSE(population.Bugs().front().IsDead());

    // It may crawl past the feet of who stands there for a while.
    Move("E");
    for (int second = 0; second < 60 && !population.Bugs().empty() && !population.Bugs().front().IsDead(); ++second)
        RunFrames(31);
    ASSERT_FALSE(population.Bugs().empty());
    EXPECT_TRUE(population.Bugs().front().IsDead());
    RunFrames(100);
    EXPECT_TRUE(population.Bugs().empty());
}

} // namespace
} // namespace warren
