#include "presentation/LevelParticles.h"

#include "presentation/LevelViewFixture.h"

namespace warren {
namespace {

struct LevelParticlesTest : LevelViewFixture {
    LevelParticles& particles = levelView.Owner().AddComponent<LevelParticles>();

    LevelParticlesTest() { particles.Watch(levelView); }
};

TEST_F(LevelParticlesTest, ATrodBladeFliesAndItsSystemIsUsedAgain) {
    Build({"R........"});
    RunFrames(60);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(2);
    ASSERT_EQ(particles.PlayingCount(), 1);
    DrawList pictures;
    particles.Draw(pictures);
    EXPECT_FALSE(pictures.Entries().empty());

    RunFrames(40);
    EXPECT_EQ(particles.PlayingCount(), 0);
    const ParticleSystem* former = particles.Play("GrassRunParticles", {}, {});
    RunFrames(40);
    EXPECT_EQ(particles.Play("GrassRunParticles", {}, {}), former);
    EXPECT_EQ(particles.Play("no such effect", {}, {}), nullptr);
}

TEST_F(LevelParticlesTest, APauseHoldsThemAndANewRoundEndsThem) {
    Build({"R"});
    particles.Play("GrassRunParticles", {}, {});
    game.Manager().Pause();
    RunFrames(100);
    EXPECT_EQ(particles.PlayingCount(), 1);
    game.Manager().ResetEnvironment({});
    EXPECT_EQ(particles.PlayingCount(), 0);
}

} // namespace
} // namespace warren
