#include "LevelViewFixture.h"

#include "core/VectorExtensions.h"
#include "level/LevelDefinition.h"
#include "level/Movement.h"
#include "presentation/LinkMarks.h"
#include "presentation/signs/BlastReach.h"
#include "presentation/signs/FerrySquare.h"
#include "presentation/signs/GuardReach.h"
#include "presentation/signs/SeenThrough.h"
#include "presentation/signs/Tracks.h"
#include "simulation/ExplosionSystem.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

#include <map>
#include <set>

namespace warren {
namespace {

// What the signs foretell comes true.
struct SignsTest : LevelViewFixture {
    template<class Sign> Sign& Add() {
        Sign& sign = levelView.Owner().AddComponent<Sign>();
        sign.Watch(levelView);
        return sign;
    }

    // The middles of all pictures, in the order in which they were added.
    static std::vector<Vector2> Places(LevelDrawable& sign) {
        DrawList list;
        sign.Draw(list);
        std::vector<Vector2> places;
        for (const DrawList::Entry& entry : list.Entries()) {
            const DrawVertex* corners = &list.Vertices()[entry.firstVertex];
            places.push_back((corners[0].position + corners[2].position) * 0.5f);
        }
        return places;
    }
};

// He walks along on his side of the water, and his land with him.
TEST_F(SignsTest, AGoatChasesWhoeverStandsOnTheLandThatHeOverlooks) {
    auto& reach = Add<GuardReach>();
    Build({"g...        ", "            ", ".........R.."}, {{'g', "goat"}});
    RunFrames(60);
    int timesNoticed = 0;
    for (const char direction : std::string("WWWWWWWEEEEEEEEEWW")) {
        Move(std::string(1, direction));
        RunFrames(40);
        const auto places = Places(reach);
        const bool isMarked = std::ranges::any_of(places, [this](Vector2 place) {
            return VectorExtensions::DistanceTo(place, Entity("R")->WorldCenter()) < 0.1f;
        });
        const bool isNoticed = Entity("g")->followComponent->isFollowing;
        timesNoticed += isNoticed;
        EXPECT_EQ(isNoticed, isMarked) << CellOf("R").x;
    }
    EXPECT_GT(timesNoticed, 0);
}

struct BlastReachTest : SignsTest {
    BlastReach& reach = Add<BlastReach>();
    std::set<Coordinate> hit;
    const Subscription explosions =
        game.Environment().explosionSystem->onBatchedExplosionsDisplayed.Add([this](std::span<const Vector2> places) {
            for (const Vector2 place : places) {
                if (game.Environment().GroundEntityAtPosition(place))
                    hit.insert(LevelEnvironment::CoordinateAt(place));
            }
        });

    std::set<Coordinate> Marked() {
        std::set<Coordinate> tiles;
        for (const Vector2 place : Places(reach))
            tiles.insert(LevelEnvironment::CoordinateAt(place));
        return tiles;
    }
};

TEST_F(BlastReachTest, GroundIsMarkedThatABlastReaches) {
    Build({".........", "R..bw t..", "...t.....", "     ...."},
          {{'w', "wall_stone"}, {'b', "bomb"}, {'t', "crate_tnt"}});
    RunFrames(60);
    EXPECT_TRUE(Marked().empty()) << "nothing is near";
    Move("E");
    RunFrames(20);
    const auto foretold = Marked();
    EXPECT_FALSE(foretold.empty());
    Move("EE");
    RunFrames(20);
    EXPECT_EQ(Marked(), foretold) << "its fuse burns";
    Move("WW");
    RunFrames(100);
    EXPECT_EQ(hit, foretold);
    EXPECT_TRUE(Marked().empty()) << "and that is over";
}

TEST_F(BlastReachTest, WhatAPistonWouldSqueezeIsMarkedFromAfar) {
    struct Row {
        const char* things;
        bool explodes;
    };
    for (const auto [things, explodes] : {Row{"Ptt.t.", true},
                                          {"PtY...", true},
                                          {"Ptc...", true},
                                          {"Pt.Y..", false},
                                          {"Ptg...", false},
                                          {"P.tY..", false},
                                          {"PctY..", false}}) {
        SCOPED_TRACE(things);
        hit.clear();
        Build({things, "......", "      ", "R.l   "},
              {{'P', "piston"},
               {'t', "crate_tnt"},
               {'Y', "tree"},
               {'c', "crate_wood"},
               {'g', "gold"},
               {'l', "lever_metal"}},
              [this](LevelDefinition& built) {
                  Object("P")->startRotation = 90;
                  Object("P")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
                  built.SetLinkedObjectIds(Object("l"), {"P"});
              });
        RunFrames(60);
        const auto foretold = Marked();
        EXPECT_EQ(!foretold.empty(), explodes);
        Move("EE");
        RunFrames(60);
        EXPECT_EQ(hit, foretold);
    }
}

TEST_F(SignsTest, GroundThatBreaksCrumblesBeforeOneStepsOnIt) {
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
        EXPECT_EQ(picturesOfGround() > still, kind != std::string("ground")) << kind;
    }
}

TEST_F(SignsTest, AFerryTurnsBackOnThePaleShapes) {
    auto& tracks = Add<Tracks>();
    Build({"R.f    "}, {{'f', "~ground"}},
          [this](LevelDefinition&) { Object("f")->positionalMovement = PositionalMovement(Coordinate{3, 0}); });
    RunFrames(60);
    const auto places = Places(tracks);
    ASSERT_GE(places.size(), 2U);
    float west = 100;
    float east = 0;
    for (int tick = 0; tick < 400; ++tick) {
        RunFrames(1);
        west = std::min(west, Entity("f")->WorldCenter().x);
        east = std::max(east, Entity("f")->WorldCenter().x);
    }
    EXPECT_NEAR(places[places.size() - 2].x, west, 0.05f);
    EXPECT_NEAR(places.back().x, east, 0.05f);
}

TEST_F(SignsTest, TheMarkOnAFerryIsLitWhileItIsDriven) {
    auto& marks = Add<LinkMarks>();
    Build({"Rp.f   "}, {{'p', "plate_wood"}, {'f', "~ground"}}, [this](LevelDefinition& built) {
        Object("f")->positionalMovement = PositionalMovement(Coordinate{3, 0});
        Object("f")->positionalMovement->startsOff = true;
        built.SetLinkedObjectIds(Object("p"), {"f"});
    });
    const auto isLit = [&] {
        RunFrames(60);
        DrawList list;
        marks.Draw(list);
        const float edge = levelView.FindView(*Entity("f"))->Center().x - 0.5f;
        return std::ranges::all_of(list.Vertices(), [edge](const DrawVertex& vertex) {
            return vertex.position.x < edge || vertex.color[0] == 255;
        });
    };
    EXPECT_FALSE(isLit());
    Move("E");
    EXPECT_TRUE(isLit());
    Move("W");
    EXPECT_FALSE(isLit()) << "it stays where it is";
}

// Whoever sees the light needs a moment to press. It may go out before it is too late, but not long before.
TEST_F(SignsTest, WhoeverOrWhateverIsPushedOntoALitFerryIsTakenOnBoard) {
    auto& square = Add<FerrySquare>();
    constexpr const char* Rows[] = {"..Rf   ", ".Rcf   ", "..RF   ", "..RFT  ", "..RFc  ", ".RcF   "};
    int timesLit = 0;
    int timesTaken = 0;
    for (const std::string row : Rows) {
        for (const Coordinate way : {Coordinate{0, -3}, Coordinate{3, 0}}) {
            for (int wait = 60; wait < 260; wait += 3) {
                const std::string ferry(1, row[3]);
                Build({row, ".      ", ".      ", ".      "},
                      {{'f', "~ground"}, {'F', "~ground crate_wood"}, {'c', "crate_wood"}, {'T', "tree"}},
                      [&](LevelDefinition&) {
                          Object(ferry)->positionalMovement = PositionalMovement(way);
                          Object(ferry)->positionalMovement->speed = 2;
                      });
                RunFrames(wait);
                const bool isLit = !Places(square).empty();
                RunFrames(wait % 8);
                Move("E");
                RunFrames(3); // what was pushed arrives later
                const LevelEntity* passenger = Entity(row[2] == 'R' ? "R" : "c");
                const bool isTaken =
                    GroundedComponentExtensions::GroundEntityToCenterTo(passenger, false) == Entity(ferry);
                EXPECT_TRUE(isTaken || !isLit) << row << " after " << wait;
                timesLit += isLit;
                timesTaken += isTaken;
            }
        }
    }
    EXPECT_GT(timesLit * 2, timesTaken);
}

// Beside it, or a row further south, for whoever presses a moment later.
TEST_F(SignsTest, ACratePushedOffAFerryComesToWhereItIsLit) {
    constexpr int TicksToPress = 5;
    auto& square = Add<FerrySquare>();
    std::map<int, int> timesByRow;
    int timesWrong = 0;
    for (int wait = 60; wait < 260; wait += 2) {
        Build({".RF ", ".. .", "..  "}, {{'F', "~ground crate_wood"}}, [this](LevelDefinition&) {
            Object("F")->positionalMovement = PositionalMovement(Coordinate{0, -2});
            Object("F")->positionalMovement->speed = 2;
        });
        RunFrames(wait);
        const auto lit = Places(square);
        if (lit.empty())
            continue;
        ASSERT_EQ(lit.size(), 2U) << "the ferry, and what lies behind";
        RunFrames(TicksToPress);
        Move("E");
        RunFrames(20);
        const Coordinate end = CellOf("F2");
        ++timesByRow[end.y];
        timesWrong += LevelEnvironment::CoordinateAt(lit.back()) != end;
    }
    EXPECT_EQ(timesByRow.size(), 2U);
    EXPECT_LE(timesWrong, 2) << "just as it changes";
}

TEST_F(SignsTest, UnderWayOneGetsOffWhereTheLandIsLit) {
    auto& square = Add<FerrySquare>();
    for (int ride = 5; ride < 100; ride += 7) {
        Build({"Rf", ". ", ". ", ". "}, {{'f', "~ground"}},
              [this](LevelDefinition&) { Object("f")->positionalMovement = PositionalMovement(Coordinate{0, -3}); });
        RunFrames(60);
        const Vector2 ahead = Entity("R")->WorldCenter() + Vector2{1, 0};
        const auto isLit = [&] {
            const auto places = Places(square);
            return !places.empty() && VectorExtensions::DistanceTo(places.front(), ahead) < 0.1f;
        };
        for (int i = 0; i < 400 && !isLit(); ++i)
            RunFrames(1);
        Move("E");
        RunFrames(ride);
        const auto lit = Places(square);
        ASSERT_EQ(lit.size(), 1U) << ride;
        Move("W");
        EXPECT_EQ(LevelEnvironment::CoordinateAt(Entity("R")->WorldCenter()),
                  LevelEnvironment::CoordinateAt(lit.front()))
            << ride;
    }
}

TEST_F(SignsTest, WhatStandsBeforeAThingDoesNotHideIt) {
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

TEST_F(SignsTest, GoldIsSeenThroughAHat) {
    auto& seenThrough = Add<SeenThrough>();
    for (const char* hat : {"", "merlin"}) {
        levelView.outfit.rabbit = hat;
        Build({"g.g", "R.."}, {{'g', "gold"}});
        RunFrames(60);
        const auto places = Places(seenThrough);
        EXPECT_EQ(places.empty(), levelView.outfit.rabbit.empty());
        for (const Vector2 place : places)
            EXPECT_LT(VectorExtensions::DistanceTo(place, Entity("g")->WorldCenter()), 1);
    }
}

// Half of a burrow on a face looks like a fault.
TEST_F(SignsTest, WhatFillsItsTileIsSeenAroundAHat) {
    auto& seenThrough = Add<SeenThrough>();
    levelView.outfit.rabbit = "merlin";
    for (const char* flat : {"plate_wood", "spikes_metal", "hole", "portal_ground"}) {
        Build({"s..", "R.."}, {{'s', flat}});
        EXPECT_TRUE(Places(seenThrough).empty()) << flat;
    }
}

} // namespace
} // namespace warren
