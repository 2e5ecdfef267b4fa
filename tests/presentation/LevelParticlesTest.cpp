/*
 * Checks when particle effects start and end and where their pictures land. One LevelParticles
 * component watches the level view before any level is built, so that moves, explosions and new
 * rounds can be followed from the start; some tests start an effect by name with Play instead.
 * Running effects are counted with PlayingCount, and pictures are collected by drawing into a
 * DrawList. Foam and sparks belong to components of single entities, so their tests draw those
 * components.
 */
#include "presentation/LevelParticles.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/FuseComponent.h"
#include "presentation/GroundParticlesComponent.h"
#include "presentation/LevelViewFixture.h"
#include "simulation/entities/destruction/FreezableComponent.h"

#include <cmath>

namespace warren {
namespace {

struct LevelParticlesTest : LevelViewFixture {
    // The base class is constructed first, so levelView already exists when this initialiser uses
    // it.
    LevelParticles& particles = levelView.Owner().AddComponent<LevelParticles>();

    LevelParticlesTest() { particles.Watch(levelView); }
};

TEST_F(LevelParticlesTest, ParticleSystemsAreReused) {
    Build({"R........"});
    // Effects from the start of the round must be over before the move, or the count below would
    // not be exactly 1.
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
    // The first effect has ended by now, so Play must hand out the same object again. An unknown
    // name gives null.
    EXPECT_EQ(particles.Play("GrassRunParticles", {}, {}), former);
    EXPECT_EQ(particles.Play("no such effect", {}, {}), nullptr);
}

TEST_F(LevelParticlesTest, GrassFliesUpBehindTheRabbit) {
    for (const Direction way : {Direction::North, Direction::East, Direction::South, Direction::West}) {
        Build({"...", ".R.", "..."});
        RunFrames(60);
        ASSERT_TRUE(game.Move(way));
        RunFrames(5);
        DrawList pictures;
        particles.Draw(pictures);
        ASSERT_FALSE(pictures.Vertices().empty());
        Vector2 sum;
        for (const DrawVertex& vertex : pictures.Vertices())
            sum = sum + vertex.position;
        const Vector2 feet{1.5f, 1.5f - 0.28f};
        // The mean of all vertices, relative to the feet, which are 0.28 below the centre of the
        // middle tile.
        const Vector2 flown = sum * (1 / static_cast<float>(pictures.Vertices().size())) - feet;
        const Vector2 ahead = DirectionExtensions::ToVector2(way);
        // The dot product is negative when the grass lies behind. For a move to the east, ahead is
        // (1, 0), so flown.x must be below 0.
        EXPECT_LT(flown.x * ahead.x + flown.y * ahead.y, 0) << DirectionExtensions::ToChar(way);
    }
}

TEST_F(LevelParticlesTest, DriftingCratesLeaveFoamButPushedOnesDoNot) {
    Build({"Rc.rrr"}, {{'c', "crate_wood"}, {'r', "~river"}}, [this](LevelDefinition&) {
        for (const char* id : {"r", "rA", "rB"})
            Object(id)->SetStartDirection(Direction::East);
    });
    const auto hasFoam = [this] {
        DrawList pictures;
        levelView.FindView(*Entity("c"))->Owner().GetComponent<GroundParticlesComponent>()->Draw(pictures);
        return !pictures.Entries().empty();
    };
    RunFrames(60);
    // The first push moves the crate from tile 1 to tile 2, which is still land. The second takes
    // it to tile 3, where the river carries it on.
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(20);
    EXPECT_FALSE(hasFoam());
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(20);
    EXPECT_TRUE(hasFoam());
}

TEST_F(LevelParticlesTest, ALitFuseShowsSparksUnlessFrozen) {
    Build({"Rb..."}, {{'b', "bomb"}});
    LevelEntity& bomb = *Entity("b");
    const auto hasSparks = [&] {
        RunFrames(30); // until older sparks have disappeared
        DrawList pictures;
        levelView.FindView(bomb)->Owner().GetComponent<FuseComponent>()->Draw(pictures);
        return !pictures.Entries().empty();
    };
    RunFrames(60);
    EXPECT_FALSE(hasSparks());
    // Pushing the bomb lights its fuse.
    ASSERT_TRUE(game.Move(Direction::East));
    EXPECT_TRUE(hasSparks());
    bomb.freezableComponent->AffectByEntity(bomb);
    EXPECT_FALSE(hasSparks());
}

TEST_F(LevelParticlesTest, ThawingIsNotShownInTheNextRound) {
    Build({"R."});
    RunFrames(60);
    const auto countAfterReset = [this] {
        game.Manager().ResetEnvironment({});
        RunFrames(5);
        return particles.PlayingCount();
    };
    // A new round may show effects of its own, so the count after a reset from an unfrozen state
    // serves as the measure, not 0.
    const size_t usual = countAfterReset();
    RunFrames(60);
    LevelEntity& rabbit = *game.Environment().localPlayer;
    rabbit.freezableComponent->AffectByEntity(rabbit);
    RunFrames(5);
    EXPECT_EQ(countAfterReset(), usual);
}

// Players judge by the fire which tiles were hit.
TEST_F(LevelParticlesTest, TheFireOfAnExplosionStaysOnItsTile) {
    constexpr float Reach = 0.9f; // in tiles; the fires of neighbouring tiles overlap a little
    const Sprite* fire = media.Sprites().Find("particles", "fireball");
    ASSERT_TRUE(fire);
    Build({"R"});
    const ParticleSystem& blast = *particles.Play("ExplosionParticles", {}, {});
    int seen = 0;
    // The effect plays at the origin, so a particle's position is also its distance from the
    // middle of the tile. Its edge counts too: at x = 0.5 with size 0.6 it reaches 0.8, which is
    // within 0.9.
    for (; blast.IsAlive(); RunFrames(1)) {
        for (const Particle& particle : blast.Particles()) {
            if (particle.sprite != fire)
                continue;
            ++seen;
            const float radius = particle.size / 2;
            EXPECT_LT(std::abs(particle.position.x) + radius, Reach);
            EXPECT_LT(std::abs(particle.position.y) + radius, Reach);
        }
    }
    EXPECT_GT(seen, 0);
}

TEST_F(LevelParticlesTest, EffectsStopInAPauseAndEndWithTheRound) {
    Build({"R"});
    particles.Play("GrassRunParticles", {}, {});
    game.Manager().Pause();
    // Far more frames than this effect lasts in a running game, so it survives only if the pause
    // stops its time.
    RunFrames(100);
    EXPECT_EQ(particles.PlayingCount(), 1);
    game.Manager().ResetEnvironment({});
    // No frame runs after the reset: the effects must be gone at once.
    EXPECT_EQ(particles.PlayingCount(), 0);
}

} // namespace
} // namespace warren
