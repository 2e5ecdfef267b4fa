/*
 * Draws the signs that help the player and compares them with the simulation: whom a goat notices,
 * what a bomb hits, where moving ground turns and whether a step onto it succeeds. Further tests
 * check that objects, crumbling ground and hats leave the player a clear picture. Where a sign is
 * needed, Add attaches it to the level view before Build creates the level, and Places later turns
 * its sprites into positions that can be compared with entities.
 */
#include "LevelViewFixture.h"

#include "core/VectorExtensions.h"
#include "level/LevelDefinition.h"
#include "level/Movement.h"
#include "presentation/signs/BlastRangeMarker.h"
#include "presentation/signs/FerryStepMarker.h"
#include "presentation/signs/GuardRangeMarker.h"
#include "presentation/signs/HatTransparency.h"
#include "presentation/signs/Tracks.h"
#include "simulation/ExplosionSystem.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <set>

namespace warren {
namespace {

// Compares what the signs announce with what happens.
struct SignsTest : LevelViewFixture {
    template<class Sign> Sign& Add() {
        Sign& sign = levelView.Owner().AddComponent<Sign>();
        sign.Watch(levelView);
        return sign;
    }

    // The centres of all sprites, in the order in which they were added.
    static std::vector<Vector2> Places(LevelDrawable& sign) {
        DrawList list;
        sign.Draw(list);
        std::vector<Vector2> places;
        for (const DrawList::Entry& entry : list.Entries()) {
            const DrawVertex* corners = &list.Vertices()[entry.firstVertex];
            // The mean of two opposite corners is the centre, even for a rotated sprite: (1, 1)
            // and (2, 3) give (1.5, 2).
            places.push_back((corners[0].position + corners[2].position) * 0.5f);
        }
        return places;
    }
};

// Water separates the rabbit from the goat. While the goat chases the rabbit, it runs along its own bank.
TEST_F(SignsTest, AGoatChasesTheRabbitInsideItsRing) {
    auto& reach = Add<GuardRangeMarker>();
    Build({"g...        ", "            ", ".........R.."}, {{'g', "goat"}});
    RunFrames(60);
    int timesNoticed = 0;
    // The rabbit starts at x = 9, walks west to 2, east to 11 and back to 9, so it crosses the
    // edge of the ring in both directions.
    for (const char direction : std::string("WWWWWWWEEEEEEEEEWW")) {
        Move(std::string(1, direction));
        RunFrames(40);
        const auto ring = Places(reach);
        const Vector2 goat = Entity("g")->WorldCenter();
        // The distance from the goat to one sprite of the ring serves as the radius. Without a
        // ring the rabbit counts as outside.
        const bool isInside = !ring.empty() && VectorExtensions::DistanceTo(goat, Entity("R")->WorldCenter()) <
                                                   VectorExtensions::DistanceTo(goat, ring.front());
        const bool isNoticed = Entity("g")->followComponent->isFollowing;
        timesNoticed += isNoticed;
        EXPECT_EQ(isNoticed, isInside) << CellOf("R").x;
    }
    // If the goat never noticed the rabbit and no ring were drawn, all the comparisons above would
    // hold without testing anything.
    EXPECT_GT(timesNoticed, 0);
}

TEST_F(SignsTest, ALitBombMarksTheTilesThatItHits) {
    auto& reach = Add<BlastRangeMarker>();
    std::set<Coordinate> hit;
    const Subscription explosions =
        game.Environment().explosionSystem->onBatchedExplosionsDisplayed.Add([&](std::span<const Vector2> places) {
            for (const Vector2 place : places) {
                // Explosions over water are left out, as there is no tile that could be marked.
                if (game.Environment().GroundEntityAtPosition(place))
                    hit.insert(LevelEnvironment::CoordinateAt(place));
            }
        });
    Build({".........", "R..bw ...", "...  ...."}, {{'w', "wall_stone"}, {'b', "bomb"}});
    RunFrames(60);
    Move("E");
    EXPECT_TRUE(Places(reach).empty());
    // The first step leads next to the bomb at x = 3, and the second one pushes against it and
    // lights it.
    Move("EE");
    RunFrames(20);
    // The tile of the bomb is added by hand because it is hit as well. If the marker covers it
    // too, the set keeps it just once.
    std::set<Coordinate> marked = {CellOf("b")};
    for (const Vector2 place : Places(reach))
        marked.insert(LevelEnvironment::CoordinateAt(place));
    // The rabbit steps back before the bomb goes off, and the frames after that leave time for the
    // explosion.
    Move("WW");
    RunFrames(100);
    EXPECT_EQ(hit, marked);
    EXPECT_TRUE(Places(reach).empty());
}

TEST_F(SignsTest, BreakableGroundCrumblesNextToTheRabbit) {
    for (const char* kind : {"ground_breakable", "ground_breakable_ice", "ground"}) {
        Build({"R.b"}, {{'b', kind}});
        const auto picturesOfGround = [this] {
            RunFrames(60);
            DrawList list;
            levelView.FindView(*Entity("b"))->Draw(list);
            return list.Entries().size();
        };
        const size_t still = picturesOfGround();
        Move("E");
        // Crumbling shows as additional sprites once the rabbit stands on the neighbouring tile.
        // Plain ground is the counterexample that must not change. The std::string makes this a
        // comparison of text and not of pointers.
        EXPECT_EQ(picturesOfGround() > still, kind != std::string("ground")) << kind;
    }
}

TEST_F(SignsTest, MovingGroundTurnsBackWhereItsTrackEnds) {
    auto& tracks = Add<Tracks>();
    Build({"R.f    "}, {{'f', "~ground"}},
          [this](LevelDefinition&) { Object("f")->positionalMovement = PositionalMovement(Coordinate{3, 0}); });
    RunFrames(60);
    const auto places = Places(tracks);
    ASSERT_GE(places.size(), 2U);
    // The limits start beyond the track on the opposite side, so the first tick replaces both. The
    // ground starts at x = 2 and moves by 3, so they should end near 2 and 5.
    float west = 100;
    float east = 0;
    for (int tick = 0; tick < 400; ++tick) {
        RunFrames(1);
        west = std::min(west, Entity("f")->WorldCenter().x);
        east = std::max(east, Entity("f")->WorldCenter().x);
    }
    // The last two sprites of the track are its ends, the western one first.
    EXPECT_NEAR(places[places.size() - 2].x, west, 0.05f);
    EXPECT_NEAR(places.back().x, east, 0.05f);
}

// The player needs time to react when the ground is highlighted, so the step must still succeed a moment later. The
// highlight may therefore end a little too early.
TEST_F(SignsTest, AStepOntoHighlightedMovingGroundSucceeds) {
    auto& square = Add<FerryStepMarker>();
    int timesLit = 0;
    int timesTaken = 0;
    for (const Coordinate way : {Coordinate{0, -3}, Coordinate{3, 0}}) {
        // Each wait stops the ground at another point of its way: 60, 63 and so on up to 258
        // frames, for a way to the south and one to the east.
        for (int wait = 60; wait < 260; wait += 3) {
            Build({"..Rf   ", ".      ", ".      ", ".      "}, {{'f', "~ground"}}, [&](LevelDefinition&) {
                Object("f")->positionalMovement = PositionalMovement(way);
                Object("f")->positionalMovement->speed = 2;
            });
            RunFrames(wait);
            const bool isLit = !Places(square).empty();
            // Delays the step by 0 to 7 frames, as a player would: after 60 frames it is 4, after
            // 63 it is 7.
            RunFrames(wait % 8);
            Move("E");
            const bool isTaken = GroundedComponentExtensions::GroundEntityToCenterTo(Entity("R"), false) == Entity("f");
            EXPECT_TRUE(isTaken || !isLit) << "the step onto highlighted ground failed after " << wait << " frames";
            timesLit += isLit;
            timesTaken += isTaken;
        }
    }
    // The check in the loop would also pass if the square never lit up. So more than half as many
    // rounds must be lit as succeed: with 40 successful steps, at least 21.
    EXPECT_GT(timesLit * 2, timesTaken);
}

TEST_F(SignsTest, ObjectsDoNotHideTheTileBehindThem) {
    // A tile ends 0.5 above its centre. A picture that stays below 0.75 therefore covers at most a
    // quarter of the tile behind it.
    constexpr float MostOfTileBehind = 0.25f;
    for (const char* kind : {"wall_stone", "wall_metal", "wall_wood", "wall_ice", "tree", "tree_blossom",
                             "tree_christmas", "crate_wood", "crate_stone", "crate_metal"}) {
        Build({"tttttttt", "R......."}, {{'t', kind}});
        RunFrames(60);
        for (EntityView* view : levelView.Views()) {
            if (view->entity->entityName != kind)
                continue;
            DrawList list;
            view->Draw(list);
            for (const DrawVertex& corner : list.Vertices())
                EXPECT_LT(corner.position.y - view->Center().y, 0.5f + MostOfTileBehind) << kind;
        }
    }
}

TEST_F(SignsTest, GoldIsVisibleThroughAHat) {
    auto& seenThrough = Add<HatTransparency>();
    for (const char* hat : {"", "merlin"}) {
        levelView.outfit.rabbit = hat;
        Build({"g.g", "R.."}, {{'g', "gold"}});
        RunFrames(60);
        const auto places = Places(seenThrough);
        EXPECT_EQ(places.empty(), levelView.outfit.rabbit.empty());
        // The second piece of gold is 2 tiles from the first. A distance below 1 shows that only
        // the gold right behind the rabbit is drawn on the hat.
        for (const Vector2 place : places)
            EXPECT_LT(VectorExtensions::DistanceTo(place, Entity("g")->WorldCenter()), 1);
    }
}

// Only a part of a large object is behind the hat. If that part were drawn on the hat, it would look like a mistake.
TEST_F(SignsTest, LargeObjectsAreNotDrawnOverAHat) {
    auto& seenThrough = Add<HatTransparency>();
    levelView.outfit.rabbit = "merlin";
    // Each object lies directly behind the rabbit, where gold would show through the same hat.
    for (const char* flat : {"plate_wood", "spikes_metal", "hole", "portal_ground"}) {
        Build({"s..", "R.."}, {{'s', flat}});
        EXPECT_TRUE(Places(seenThrough).empty()) << flat;
    }
}

} // namespace
} // namespace warren
