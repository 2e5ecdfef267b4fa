/*
 * Checks the decals on and around the ground: ornaments placed with the level, craters and puddles
 * caused by cues, and animated fish or bubbles off the ground. The applicator gets the entities
 * from the level view and the visible area from the camera, so the fixture connects all three
 * before a level is built. Decals belong to a ground, move with it and vanish with it. Craters and
 * puddles are kept by a separate remover, which lets the oldest fade when there are too many.
 */
#include "core/VectorExtensions.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/decals/DecalApplicator.h"
#include "simulation/entities/Cues.h"

#include <algorithm>
#include <vector>

namespace warren {
namespace {

struct DecalTest : LevelViewFixture {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    DecalApplicator& decals = levelView.Owner().AddComponent<DecalApplicator>();

    DecalTest() {
        camera.Watch(levelView, nullptr);
        decals.Watch(levelView, camera);
    }

    void Burn(Vector2 position) {
        // The first entity only serves as the sender of the cue; the position decides where the
        // crater appears. The frame afterwards lets the applicator place it.
        Cues::Tell(Cue::Kind::Decal, *game.Environment().AllEntities().front(), "crater", position);
        RunFrames(1);
    }

    size_t FadingCount() {
        return static_cast<size_t>(std::ranges::count(decals.Remover().Decals(), true, &Decal::isFading));
    }
};

TEST_F(DecalTest, SomeDecalsOnSolidGroundAreRare) {
    decals.decalsPerGround = 2;
    // A negative chance rules out animated decals, so that all of them have a plain sprite.
    decals.animatedDecalChance = -1;
    Build({"R........."});
    // Ten grounds with two decals each.
    EXPECT_EQ(decals.GroundDecals().size(), 20);
    EXPECT_EQ(std::ranges::count_if(decals.GroundDecals(),
                                    [](const Decal& decal) { return decal.sprite->name.starts_with("ground_rare"); }),
              3);
}

TEST_F(DecalTest, DecalsStayInPlaceWhenTheRoundRestarts) {
    Build({"R........."});
    // Adds the offset to the centre of the ground, so the comparison notices a different ground as
    // well as a different offset.
    const auto places = [this] {
        std::vector<Vector2> all;
        for (const Decal& decal : decals.GroundDecals())
            all.push_back(decal.ground.Get()->WorldCenter() + decal.offset);
        return all;
    };
    const std::vector<Vector2> before = places();
    RunFrames(20);
    game.Manager().ResetEnvironment({});
    RunFrames(1);
    EXPECT_EQ(places(), before);
}

TEST_F(DecalTest, TheOldestCraterFadesWithAllItsParts) {
    Build({"R........."});
    // The border between the fifth and the sixth ground, so the crater needs a part on each.
    const Vector2 between = {5, 0.5f};
    Burn(between);
    ASSERT_EQ(decals.Remover().Decals().size(), 2) << "a crater on two grounds has two halves";
    const Vector2 right = {5.5f, 0.5f};
    // Together with the first crater, this reaches the maximum without exceeding it.
    for (int i = 0; i < decals.Remover().maxObjectsPerEntity - 1; ++i)
        Burn(right);
    // Everything except the two halves of the first crater, which are the next to go.
    const size_t lasting = decals.Remover().Decals().size() - 2;
    EXPECT_EQ(FadingCount(), 0);
    // One crater too many, so both halves of the oldest must begin to fade together.
    Burn(right);
    EXPECT_GE(FadingCount(), 2);
    // The division is rounded down, so another frame makes sure that the fading is over.
    RunFrames(static_cast<int>(DecalRemover::FadeSeconds / MainLoop::FixedDelta) + 1);
    EXPECT_EQ(FadingCount(), 0);
    // The two halves are gone and the last crater has been added.
    EXPECT_EQ(decals.Remover().Decals().size(), lasting + 1);
}

TEST_F(DecalTest, DecalsDisappearWithTheirGround) {
    Build({"R.."});
    LevelEntity* ground = game.Environment().GroundEntityAtStartCoordinate({2, 0});
    Burn(ground->WorldCenter());
    game.Environment().RemoveEntity(*ground);
    RunFrames(1);
    EXPECT_TRUE(decals.Remover().Decals().empty());
    // No ornament may be left whose ground no longer exists.
    EXPECT_TRUE(std::ranges::none_of(decals.GroundDecals(), [](const Decal& decal) { return !decal.ground; }));
}

TEST_F(DecalTest, APuddleMovesAndDisappearsWithItsGround) {
    // Without ornaments and fish, the puddle is the only decal that can be drawn, which the check
    // at the end relies on.
    decals.decalsPerGround = 0;
    decals.maxOffGroundAnimatedDecals = 0;
    Build({"Ri    "}, {{'i', "wall_ice"}},
          [this](LevelDefinition&) { Object("ground[1, 0]")->positionalMovement.emplace(Coordinate(4, 0)).speed = 3; });
    RunFrames(20);
    // The ice has to tell the cue before it is removed, because the puddle takes its place from
    // it.
    Cues::Tell(Cue::Kind::Decal, *Entity("i"), "puddle");
    game.Environment().RemoveEntity(*Entity("i"));
    RunFrames(10);
    const float before = MiddleOnGround(decals, "ground[1, 0]");
    RunFrames(40);
    // The ground started with its centre at x = 1.5. If it hadn't moved, the next check would
    // prove nothing.
    ASSERT_GT(Entity("ground[1, 0]")->WorldCenter().x, 2.5f);
    EXPECT_NEAR(MiddleOnGround(decals, "ground[1, 0]"), before, 0.05f);

    game.Environment().RemoveEntity(*Entity("ground[1, 0]"));
    RunFrames(1);
    DrawList list;
    decals.Draw(list);
    EXPECT_TRUE(list.Vertices().empty());
}

TEST_F(DecalTest, DecalsOfASingleGroundCanBeAddedAndRemoved) {
    decals.decalsPerGround = 1;
    decals.animatedDecalChance = -1;
    Build({"R.."});
    // Removes what was placed with the level, so that only the decals added below are counted.
    decals.RemovePlacedDecals();
    EXPECT_TRUE(decals.GroundDecals().empty());

    for (const char* id : {"ground[1, 0]", "ground[2, 0]"}) {
        decals.AddGroundDecals(*Entity(id));
        Burn(Entity(id)->WorldCenter());
    }
    EXPECT_EQ(decals.GroundDecals().size(), 2);
    EXPECT_EQ(decals.Remover().Decals().size(), 2);
    // With an id, both the ornaments and the craters of that ground are removed, and those of the
    // other ground stay.
    decals.RemovePlacedDecals("ground[1, 0]");
    ASSERT_EQ(decals.GroundDecals().size(), 1);
    EXPECT_EQ(decals.GroundDecals().front().ground.Get(), Entity("ground[2, 0]"));
    EXPECT_EQ(decals.Remover().Decals().size(), 1);
}

TEST_F(DecalTest, ThereAreNoFishWithoutALevel) {
    camera.SetAspect(1);
    // Long enough for fish to appear if a missing level didn't prevent it.
    RunFrames(120);
    EXPECT_EQ(decals.OffGroundDecalCount(), 0);
}

TEST_F(DecalTest, MovingGroundBurstsBubbles) {
    theme = Theme::Hell;
    // A small view keeps the number of visible liquid tiles low, as each of them gets a ground
    // below.
    camera.tilesHeight = 2;
    camera.SetAspect(1);
    decals.maxOffGroundAnimatedDecals = 1;
    const std::string liquid(9, ' ');
    Build({liquid, liquid, liquid, liquid, "    R    ", liquid, liquid, liquid, liquid});
    camera.JumpToTarget();
    RunFrames(1);
    ASSERT_EQ(decals.OffGroundDecalCount(), 1);
    // Covers all visible liquid with moving ground, so the bubble is hit and no place is left for
    // a new one.
    for (const Coordinate coordinate : camera.GetOffGroundCoordinates())
        game.Environment().AddLevelEntity(
            "ground", coordinate, [](TileObject& ground) { ground.positionalMovement.emplace(Coordinate(1, 0)); });
    RunFrames(25);
    EXPECT_EQ(decals.OffGroundDecalCount(), 0);
}

TEST_F(DecalTest, BubblesDriftSouth) {
    theme = Theme::Hell;
    camera.SetAspect(1);
    decals.maxOffGroundAnimatedDecals = 1;
    Build({"R"});
    // Leaves the bubble as the only decal, so the first vertex in the list belongs to it.
    decals.RemovePlacedDecals();
    camera.JumpToTarget();
    const auto height = [this] {
        DrawList list;
        decals.Draw(list);
        return list.Vertices().empty() ? 0 : list.Vertices().front().position.y;
    };
    // A bubble may be replaced by a new one further north, but otherwise it must move south.
    int falls = 0;
    float before = height();
    for (int frame = 0; frame < 200; ++frame) {
        RunFrames(1);
        const float now = height();
        // A frame without movement counts against falling, so the sum is positive only if the
        // bubble sinks in more than half of the 200 frames.
        falls += now < before ? 1 : -1;
        before = now;
    }
    EXPECT_GT(falls, 0);
}

TEST_F(DecalTest, TheDeathAnimationIsPlayedOnce) {
    AnimatedDecal bubble;
    bubble.PlayAnimationSequence(*media.GetRig("bubble"), "hell", 0.5f);
    bubble.Advance(0.1f);
    EXPECT_FALSE(bubble.IsDying());
    bubble.PlayDeathAnimation();
    bubble.Advance(0.4f);
    // The second call comes while the bubble is already dying. If it started the animation again,
    // only 0.4 seconds of it would have passed at the end instead of 0.8.
    bubble.PlayDeathAnimation();
    bubble.Advance(0.4f);
    EXPECT_TRUE(bubble.HasEnded());
}

// Builds several levels first, because only the fish of the current level may count.
TEST_F(DecalTest, FishAppearSlowlyUpToAMaximum) {
    for (int i = 0; i < 5; ++i)
        Build({"R"});
    camera.JumpToTarget();
    RunFrames(1);
    EXPECT_EQ(decals.OffGroundDecalCount(), 6);
    game.Manager().ResetEnvironment({});
    // Checked before another frame runs, because fish may appear again with time.
    EXPECT_EQ(decals.OffGroundDecalCount(), 6) << "a new attempt must not add fish";
    for (int i = 0; i < 300; ++i) {
        RunFrames(1);
        ASSERT_LE(decals.OffGroundDecalCount(), decals.maxOffGroundAnimatedDecals);
    }
    EXPECT_GT(decals.OffGroundDecalCount(), 6);
}

} // namespace
} // namespace warren
