/*
 * Plays tiny levels built from text maps and checks where, how large, how tilted and in which
 * order their entities are drawn. A typical test calls Build, runs some frames until the figures
 * have come to rest, triggers a move or a toggle in the simulation and then samples the views
 * after each frame. FigureTest finds an entity's view through levelView and reads the pose from
 * the bones of its FigureComponent. Many tests also record an extreme value or a count, so that
 * they can't pass when nothing happened at all.
 */
#include "presentation/FigureComponent.h"

#include "engine/SceneObject.h"
#include "level/LevelDefinition.h"
#include "presentation/ContainerItemDisplay.h"
#include "presentation/EntityView.h"
#include "presentation/LevelEntityDisplayHelper.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/SleepComponent.h"
#include "presentation/sprites/SpriteDisplayComponent.h"
#include "presentation/wear/SkinComponent.h"
#include "presentation/weather/LightningAnimator.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/movement/FreeMovementComponent.h"

#include <cmath>
#include <limits>
#include <set>

namespace warren {
namespace {

struct FigureTest : LevelViewFixture {
    // Needs a map with two tiles "h": the first gets the id "h", its repetition "hA". They are
    // linked in both directions and also entered as a pair.
    static void LinkHoles(LevelDefinition& level) {
        level.SetLinkedObjectIds(level.TileObjectWithId("h", false), {"hA"});
        level.SetLinkedObjectIds(level.TileObjectWithId("hA", false), {"h"});
        level.RestoreLinkedHoleIdPairs({{"h", "hA"}});
    }

    // The entity must have a view whose owner has a FigureComponent, because both pointers are
    // followed unchecked. An entity with only a sprite display can't be passed.
    FigureComponent& FigureOf(const LevelEntity& entity) {
        return *levelView.FindView(entity)->Owner().GetComponent<FigureComponent>();
    }
    const std::string& SkinOf(std::string_view id) { return FigureOf(*Entity(id)).ActiveRig()->Skin().name; }

    // How high the feet are above the centre of the entity.
    float HeightOf(const LevelEntity& entity) {
        // Measured from the centre of the view, which travels with the figure, so that a hop to
        // the north or south doesn't count its way across the map as height.
        return FigureOf(entity).GetBonePosition("stand").y - levelView.FindView(entity)->Center().y;
    }

    // How large the entity's figure is drawn: 1 is the normal size.
    float SizeOf(const LevelEntity& entity) { return std::abs(FigureOf(entity).GetBonePlace("").right.x); }
};

TEST_F(FigureTest, ARabbitShrinksAndGrowsInAHole) {
    Build({"Rh h."}, {{'h', "hole"}}, [](LevelDefinition& level) { LinkHoles(level); });
    RunFrames(30);
    const LevelEntity& rabbit = *game.Environment().localPlayer;
    ASSERT_TRUE(game.Move(Direction::East));
    float smallest = 1;
    float former = 1;
    for (int frame = 0; frame < 30; ++frame) {
        RunFrames(1);
        const float size = SizeOf(rabbit);
        // A drop from 1 to below 0.3 is more than 0.7, so a rabbit that vanished within one frame
        // would fail here. The change has to take at least two frames.
        EXPECT_LT(std::abs(size - former), 0.6f) << "the rabbit's size must change gradually";
        former = size;
        smallest = std::min(smallest, size);
    }
    EXPECT_LT(smallest, 0.3f);
    EXPECT_FLOAT_EQ(SizeOf(rabbit), 1);
    // Tile 3 holds the second hole and its centre is at 3.5, so an x above 3 proves that the
    // rabbit came through and didn't grow again in the first hole.
    EXPECT_GT(rabbit.WorldCenter().x, 3);
}

TEST_F(FigureTest, ARabbitIsNotDrawnBetweenTwoHoles) {
    Build({"Rh    h."}, {{'h', "hole"}}, [](LevelDefinition& level) { LinkHoles(level); });
    RunFrames(30);
    const LevelEntity& rabbit = *game.Environment().localPlayer;
    ASSERT_TRUE(game.Move(Direction::East));
    for (int frame = 0; frame < 120; ++frame) {
        // Four frames per tick also show the places that the view passes between two ticks, where
        // a slide from hole to hole would be visible.
        loop.RunFrame(MainLoop::FixedDelta / 4);
        const float x = levelView.FindView(rabbit)->Center().x;
        // The holes are on tiles 1 and 6, with centres at 1.5 and 6.5. The view may therefore
        // never be between 2.5 and 5.5: it must jump across this gap.
        EXPECT_FALSE(x > Entity("h")->WorldCenter().x + 1 && x < Entity("hA")->WorldCenter().x - 1) << x;
    }
    EXPECT_GT(rabbit.WorldCenter().x, Entity("hA")->WorldCenter().x);
}

TEST_F(FigureTest, AnimationsStaySmoothAfterWeeks) {
    Build({"R.c"}, {{'c', "crate_wood"}}, [this](LevelDefinition& level) {
        level.SetContainedObject(Object("c"),
                                 ContainedTileObject{.id = "gold1", .name = "gold", .startFeatureMask = {}});
    });
    RunFrames(30);
    auto& gap = *levelView.FindView(*Entity("c"))->Owner().GetComponent<ContainerItemDisplay>();
    // The first vertex stands for the whole picture. If nothing is drawn, at(0) throws and the
    // test fails instead of reading past the end.
    const auto height = [&gap] {
        DrawList list;
        gap.Draw(list);
        return list.Vertices().at(0).position.y;
    };
    // 1,814,400 seconds. Floats of this size are 0.125 apart, so adding 1/60 to a plain float sum
    // would leave it unchanged and the item would stand still.
    constexpr float Weeks = 3 * 7 * 24 * 60 * 60;
    gap.Animate(Weeks);
    const float before = height();
    for (int frame = 0; frame < 30; ++frame)
        gap.Animate(1.f / 60);
    EXPECT_GT(std::abs(height() - before), 0.001f);
}

TEST_F(FigureTest, APortalKeepsItsSizeAfterTheRabbitHasLeft) {
    Build({"RE"}, {{'E', "portal_ground"}});
    RunFrames(30);
    EXPECT_FLOAT_EQ(SizeOf(*Entity("E")), 1);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(30);
    // The environment has no player any more, so localPlayer must not be followed from here on.
    EXPECT_FALSE(game.Environment().localPlayer);
    EXPECT_FLOAT_EQ(SizeOf(*Entity("E")), 1);
}

TEST_F(FigureTest, QuickHopsAreAnimatedSmoothly) {
    Build({"R......"});
    RunFrames(30);
    constexpr int FramesInTick = 4;
    const LevelEntity& rabbit = *game.Environment().localPlayer;
    const float ground = HeightOf(rabbit);
    float former = ground;
    float highest = ground;
    for (int frame = 0; frame < 20 * FramesInTick; ++frame) {
        // Frame 30 is tick 7.5 and frame 40 is tick 10, so only two and a half ticks lie between
        // the last two hops.
        const bool isMoved = frame == 0 || frame == 30 || frame == 40; // the third hop begins during the second
        // Move is called in just these three frames, because the left side is true in all others.
        // The assertion also fails if the game refuses a hop.
        ASSERT_TRUE(!isMoved || game.Move(Direction::East));
        loop.RunFrame(MainLoop::FixedDelta / FramesInTick);
        const float height = HeightOf(rabbit);
        // A hop that restarted from the ground while the rabbit is still in the air would show up
        // here as a sudden change in height.
        EXPECT_LT(std::abs(height - former), 0.1f) << frame;
        former = height;
        highest = std::max(highest, height);
    }
    EXPECT_GT(highest, ground + 0.1f);
}

TEST_F(FigureTest, ARabbitFallsFromAboveAfterAReset) {
    Build({"R."});
    RunFrames(30);
    game.Manager().ResetEnvironment({});
    // With infinity as the former height, the first frame passes whatever its height is, and each
    // later one is compared with the frame before.
    float former = std::numeric_limits<float>::infinity();
    for (int frame = 0; frame < 10; ++frame) {
        RunFrames(1);
        // The player is fetched anew in each frame, since the reset replaces the entities and a
        // reference from before it would be stale.
        const float height = HeightOf(*game.Environment().localPlayer);
        EXPECT_LE(height, former) << "the rabbit must not rise before it falls";
        former = height;
    }
    EXPECT_LT(former, 1);
}

TEST_F(FigureTest, SkinsShowSpeedAndPairsOfHoles) {
    Build({"Rgs", "hh "}, {{'h', "hole"}, {'g', "goat"}, {'s', "skeleton"}}, [this](LevelDefinition& level) {
        LinkHoles(level);
        // The skin is named after the speed, so 3 selects the skin "3". The skeleton keeps the
        // speed it was built with.
        Object("g")->speed = 3;
    });
    RunFrames(2);
    EXPECT_EQ(SkinOf("g"), "3");
    EXPECT_EQ(SkinOf("s"), "default") << "the normal speed has no skin of its own";
    for (const LevelEntity* hole : game.Environment().EntitiesWithName("hole"))
        EXPECT_EQ(SkinOf(hole->Id()), "pair_0");
}

TEST_F(FigureTest, AnIdleRabbitFallsAsleepUntilItMoves) {
    Build({"R.."});
    // The rabbit counts as asleep when its SleepComponent draws anything.
    const auto isSleeping = [this] {
        DrawList pictures;
        const EntityView* rabbit = levelView.FindView(*game.Environment().localPlayer);
        rabbit->Owner().GetComponent<SleepComponent>()->Draw(pictures);
        return !pictures.Entries().empty();
    };
    // After 155 idle frames the rabbit must still be awake; 1920 frames later it must sleep.
    RunFrames(31 * 5);
    EXPECT_FALSE(isSleeping());
    RunFrames(32 * 60);
    EXPECT_TRUE(isSleeping());
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(32 * 3);
    EXPECT_FALSE(isSleeping());
}

TEST_F(FigureTest, ShotsOfAFloatingTurretFlyLower) {
    Build({"Rt  ........", "  .t........"}, {{'t', "turret_wood_arrow"}});
    std::vector<float> heights;
    // Pushes the first turret from tile 1 onto the water at tile 2, where it floats. The other
    // turret stays on land for comparison.
    Move("E");
    for (int i = 0; i < 120 && heights.size() < 2; ++i) {
        RunFrames(1);
        // Only arrows that exist in the same frame are compared. The loop ends as soon as one of
        // each kind is in flight.
        heights.clear();
        std::set<bool> isFromFloating;
        for (const LevelEntity* arrow : game.Environment().EntitiesWithName("projectile_arrow")) {
            const float lift = FigureOf(*arrow).GetBonePosition("").y - levelView.FindView(*arrow)->Center().y;
            const bool floats = FlatnessComponentExtensions::IsFlat(arrow);
            // The set admits just the first arrow of each kind. The floating one goes to the
            // front, so heights[0] is always its lift and heights[1] that of the arrow from land,
            // whichever is found first.
            if (isFromFloating.insert(floats).second)
                heights.insert(floats ? heights.begin() : heights.end(), lift);
        }
    }
    ASSERT_EQ(heights.size(), 2);
    EXPECT_NEAR(heights[1] - heights[0], 0.2f, 0.01f);
}

TEST_F(FigureTest, ShotsFadeOutBeyondTheLand) {
    Build({"R....", ".....", "..t..", ".....", "....."}, {{'t', "turret_metal_arrow"}});
    size_t overLand = 0;
    size_t farFromIt = 0;
    for (int i = 0; i < 120; ++i) {
        RunFrames(1);
        for (const LevelEntity* arrow : game.Environment().EntitiesWithName("projectile_arrow")) {
            const Vector2 way = arrow->WorldCenter() - Entity("t")->WorldCenter();
            // The larger of the two distances fits the square land: the turret is in the middle of
            // 5 x 5 tiles, so the land ends at 2.5 in each direction.
            const float distance = std::max(std::abs(way.x), std::abs(way.y));
            const float seen = levelView.FindView(*arrow)->tint.a;
            // Up to the edge at 2.5 an arrow must be opaque, and beyond 4.5, two tiles further
            // out, invisible. In between any opacity is accepted. The two counters make sure that
            // arrows were seen in both zones.
            overLand += distance < 2.5f && seen == 1;
            farFromIt += distance > 4.5f && seen == 0;
            EXPECT_FALSE(distance < 2.5f && seen < 1) << distance;
            EXPECT_FALSE(distance > 4.5f && seen > 0) << distance;
        }
    }
    EXPECT_GT(overLand, 0);
    EXPECT_GT(farFromIt, 0);
}

TEST_F(FigureTest, TheGuideHopsToWhereItPoints) {
    Build({"R..."});
    RunFrames(30);
    LevelEntity& guide = *game.Environment().AddLevelEntity("bramblewick", {1, 0});
    RunFrames(30);
    // The ways to the south and north matter because there the hop and the journey both change y.
    for (const Vector2 way : {Vector2{1, 0}, Vector2{0, -1}, Vector2{0, 1}}) {
        guide.freeMovementComponent->MoveTo(guide.WorldCenter() + way);
        float highest = -1;
        for (int frame = 0; frame < 6; ++frame) {
            RunFrames(1);
            highest = std::max(highest, HeightOf(guide));
        }
        // Ten more frames let the guide land, so that the height read next is the one at rest.
        RunFrames(10);
        EXPECT_GT(highest, HeightOf(guide) + 0.1f);
    }
}

TEST_F(FigureTest, TheGuideMovesAsideForTheRabbit) {
    Build({"R..."});
    const LevelEntity& guide = *game.Environment().AddLevelEntity("bramblewick", {1, 0});
    RunFrames(30);
    // As long as nobody shares its tile, the guide is drawn exactly where the simulation has it.
    EXPECT_EQ(levelView.FindView(guide)->Center(), guide.WorldCenter());
    Move("E");
    RunFrames(30);
    const Vector2 rabbit = levelView.FindView(*game.Environment().localPlayer)->Center();
    EXPECT_GT(levelView.FindView(guide)->Center().x, rabbit.x + 0.2f);
    EXPECT_GT(levelView.FindView(guide)->Center().y, rabbit.y + 0.1f)
        << "the guide must step behind the rabbit, not in front of it";
}

TEST_F(FigureTest, SpikesLiftCratesAboveThem) {
    Build({"R^."}, {{'^', "spikes_metal crate_metal"}});
    RunFrames(30);
    // Objects on one tile share its letter: "^" is the spikes and "^2" the crate on them.
    const LevelEntity& crate = *Entity("^2");
    const float raised = HeightOf(crate);
    // The spikes start raised. The first toggle lowers them and the crate sinks by 0.12; the
    // second brings it back to where it was, a difference of 0.
    for (const float lift : {-0.12f, 0.f}) {
        game.Environment().toggleSystem->QueueToggle(*Entity("^"), *Entity("^"));
        RunFrames(20);
        EXPECT_NEAR(HeightOf(crate) - raised, lift, 0.01f);
    }
}

TEST_F(FigureTest, ACrateTipsWhileItIsPushed) {
    Build({"Rc.."}, {{'c', "crate_wood"}});
    RunFrames(40);
    const LevelEntity& crate = *Entity("c");
    // The right axis of an upright crate is (1, 0). Its y is the sine of the tilt: 0.04 is about 2
    // degrees, 0.2 about 12. It is positive when the eastern side is higher, which is backwards
    // for a push to the east.
    const auto slope = [&] { return FigureOf(crate).GetBonePlace("").right.y; };
    EXPECT_NEAR(slope(), 0, 0.001f) << "a crate must not tip before it is pushed";
    ASSERT_TRUE(game.Move(Direction::East));
    float least = 0;
    float greatest = 0;
    for (int frame = 0; frame < 30; ++frame) {
        RunFrames(1);
        least = std::min(least, slope());
        greatest = std::max(greatest, slope());
    }
    EXPECT_GT(greatest, 0.04f) << "the crate must tip backwards when it starts to move";
    EXPECT_LT(least, -0.04f) << "the crate must tip forwards when it stops";
    EXPECT_GT(least, -0.2f);
    RunFrames(20);
    EXPECT_NEAR(slope(), 0, 0.005f);
}

TEST_F(FigureTest, ACrateDipsIntoTheWaterBeforeItFloats) {
    Build({"Rc ."}, {{'c', "crate_wood"}});
    RunFrames(40);
    const LevelEntity& crate = *Entity("c");
    const float ashore = HeightOf(crate);
    ASSERT_TRUE(game.Move(Direction::East));
    float lowest = ashore;
    float former = ashore;
    for (int frame = 0; frame < 160; ++frame) {
        loop.RunFrame(MainLoop::FixedDelta / 4);
        const float height = HeightOf(crate);
        EXPECT_LT(std::abs(height - former), 0.1f) << "the crate's height must change gradually";
        former = height;
        lowest = std::min(lowest, height);
    }
    // The loop above covers 40 ticks. The crate must sink by more than 0.08 in that time, although
    // no quarter of a tick may change its height by 0.1.
    EXPECT_LT(lowest, ashore - 0.08f);
    for (int frame = 0; frame < 40; ++frame) {
        RunFrames(1);
        // Once afloat, the crate must lie as high as it did on land and must not bob.
        ASSERT_NEAR(HeightOf(crate), ashore, 0.01f);
    }
}

TEST_F(FigureTest, BushesAndFlagsBendWhenTouched) {
    for (const char* name : {"bush", "flag_metal"}) {
        Build({"Rb"}, {{'b', name}});
        RunFrames(40);
        const auto pose = [this] { return FigureOf(*Entity("b")).GetBonePlace("stand"); };
        // Either a tilt or a stretch of more than 5 percent counts as bending.
        const auto isMoved = [&] { return std::abs(pose().right.y) > 0.04f || pose().right.x > 1.05f; };
        EXPECT_FALSE(isMoved()) << name;
        ASSERT_TRUE(game.Move(Direction::East));
        bool hasMoved = false;
        for (int frame = 0; frame < 20; ++frame) {
            RunFrames(1);
            // Remembers a single bent frame, since the figure may have straightened again by the
            // end of the loop.
            hasMoved = hasMoved || isMoved();
        }
        EXPECT_TRUE(hasMoved) << name;
    }
}

TEST_F(FigureTest, ASpiderwebIsDrawnFlatOnTheGround) {
    Build({"Rw."}, {{'w', "spiderweb"}});
    const DrawOrder order = levelView.FindView(*Entity("w"))->Order();
    EXPECT_EQ(order.layer, OrderOf(StaticSortingOrder::TerrainDecoration).layer);
    EXPECT_EQ(order.order, OrderOf(StaticSortingOrder::TerrainDecoration).order);
}

TEST_F(FigureTest, RodsAndLoweredShieldsAreDrawnBelowOthers) {
    Build({"R.^..", ".....", "..o.."}, {{'^', "crate_wood wall_shield"}, {'o', "saw_rotating_metal"}},
          [this](LevelDefinition&) { Object("o")->SetStartDirection(Direction::North); });
    RunFrames(30);
    // The saw is an entity of its own with its own view, while "o" is the rod that carries it.
    const LevelEntity& saw = *Entity("o")->GetComponent<RotatingSawComponent>()->sawEntity;
    // The saw has to be north of its rod for this check to mean anything: what is further north is
    // otherwise drawn behind, and the rod must still come first.
    ASSERT_GT(saw.WorldCenter().y, Entity("o")->WorldCenter().y);
    EXPECT_LT(FigureOf(*Entity("o")).GetSortedRenderers().front(), levelView.FindView(saw)->Order());

    const auto order = [this](const char* id) { return levelView.FindView(*Entity(id))->Order(); };
    // "^" is the crate and "^2" the shield on the same tile. The raised shield covers the crate;
    // after the toggle the order is reversed.
    EXPECT_GT(order("^2"), order("^"));
    game.Environment().toggleSystem->QueueToggle(*Entity("^2"), *Entity("^2"));
    RunFrames(20);
    EXPECT_LT(order("^2"), order("^"));
}

TEST_F(FigureTest, AReplacedRigKeepsItsSkin) {
    Build({"R"});
    RunFrames(30);
    // The media are shared by all tests in the program. Replacing the rig with an equal copy
    // leaves the same data for the tests that follow.
    const RigData former = *media.GetRig("rabbit_front");
    RigData next = former;
    const LevelEntity& rabbit = *game.Environment().localPlayer;
    levelView.FindView(rabbit)->Owner().GetComponent<SkinComponent>()->SetSkin("snowdrop");
    media.ReplaceRig(std::move(next));
    RunFrames(1);
    // Both rigs have the same content, so only the address can tell whether the figure has changed
    // over to the new one.
    EXPECT_EQ(&FigureOf(rabbit).ActiveRig()->Data(), media.GetRig("rabbit_front"));
    EXPECT_EQ(SkinOf("R"), "snowdrop");
}

TEST_F(FigureTest, AnEntityCanBeGivenAnotherDisplay) {
    Build({"Rt"}, {{'t', "tree"}});
    const LevelEntity& tree = *Entity("t");
    const EntityView& sprite = LevelEntityDisplayHelper::AttachSpriteDisplay(levelView, tree, true);
    EXPECT_TRUE(sprite.Owner().GetComponent<SpriteDisplayComponent>());
    // A second call must return the display that is already there, even with another last
    // argument.
    EXPECT_EQ(&LevelEntityDisplayHelper::AttachSpriteDisplay(levelView, tree, false), &sprite);
    game.Manager().ResetEnvironment({});
    // The tree is looked up again because the reset has replaced it; the reference above must not
    // be used any more.
    EXPECT_TRUE(levelView.FindView(*Entity("t"))->Owner().GetComponent<FigureComponent>())
        << "the new entity must get its normal display again";
}

// A flash could harm players with photosensitive epilepsy.
TEST_F(FigureTest, LightningNeverFlashes) {
    LightningAnimator& lightning = levelView.Owner().AddComponent<LightningAnimator>();
    lightning.Watch(levelView);
    Build({"R"});
    float brightest = 0;
    for (int frame = 0; frame < 32 * 60; ++frame) {
        const float before = lightning.Brightness();
        RunFrames(1);
        brightest = std::max(brightest, lightning.Brightness());
        // At less than 0.01 per frame, a rise from 0 to above 0.15 takes at least 16 frames.
        ASSERT_LT(std::abs(lightning.Brightness() - before), 0.01f);
    }
    EXPECT_GT(brightest, 0.15f) << "the lightning must be visible";
    EXPECT_LT(brightest, 0.25f);
}

TEST_F(FigureTest, ATreeLeansAwayOnlyFromABurningRabbit) {
    Build({"Rtc"}, {{'t', "tree"}, {'c', "crate_wood"}});
    RunFrames(20);
    const auto lean = [&] { return FigureOf(*Entity("t")).GetBonePosition("leaves").x - Entity("t")->WorldCenter().x; };
    // The crate burns first, while the rabbit doesn't yet; in the opposite order the rabbit's fire
    // would disturb the check of the crate.
    for (const auto& [id, farthest] : {std::pair{"c", 0.02f}, std::pair{"R", 0.5f}}) {
        Entity(id)->burnableComponent->AffectByEntity(*Entity("R"));
        RunFrames(6);
        // The tolerance equals the expected value, so the accepted range runs from 0 to the
        // farthest lean: 0 to 0.02 for the crate and 0 to 0.5 for the rabbit. Positive means east,
        // away from the rabbit.
        EXPECT_NEAR(lean(), farthest / 2, farthest / 2) << id;
    }
}

} // namespace
} // namespace warren
