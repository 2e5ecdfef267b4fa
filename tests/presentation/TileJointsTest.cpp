/*
 * Checks which sides of a tile are open and which are joined to a neighbour, for ground, walls,
 * ice and rivers. A rule gets an object and something that finds its neighbours: a tracker over
 * the running level or the stored definition. The fixture turns the result into a short text, so
 * that both sources can be compared with the same expectation. The last test checks how a river
 * picture turns open sides into intakes.
 */
#include "presentation/tilesets/TileJoints.h"

#include "presentation/tilesets/LevelEntityTracker.h"
#include "presentation/tilesets/RiverTilesetComponent.h"
#include "simulation/LevelFixture.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

struct TileJointsTest : LevelFixture {
    // The open sides and the inner corners, such as "ne" or "c corner_es".
    std::string TilingOf(std::string_view id, TileJointRules::Rule& rule) {
        // The tracker is created for each call, so it reflects ground that has just been removed
        // or a wall that has caught fire.
        const LevelEntityTracker tracker(game.Environment());
        const std::string running = Tiling(rule(*Entity(id)->tileObject, &tracker));
        return running;
    }
    std::string StoredTilingOf(std::string_view id, TileJointRules::Rule& rule) const {
        return Tiling(rule(*Object(id), definition.get()));
    }

    static std::string Tiling(const TileJoints& joints) {
        // The open sides come in the order n, e, s, w, or as "c" if there are none. The inner
        // corners follow, where both sides are joined but the tile diagonally between them is not.
        std::string text = joints.DirectionsString();
        for (const Direction8 corner : joints.CornerDirections())
            text.append(" corner_").append(DirectionExtensions::ToChars(corner));
        return text;
    }

    void RemoveGround(std::string_view id) { game.Environment().RemoveEntity(*Entity(id)); }
};

TEST_F(TileJointsTest, ObjectsWithoutNeighboursAreOpenOnAllSides) {
    // Without neighbours to ask, all four sides must be open, whichever rule is used.
    const TileObject object;
    for (TileJointRules::Rule* rule : {&TileJointRules::OfGround, &TileJointRules::OfWall, &TileJointRules::OfSameKind,
                                       &TileJointRules::OfGroundIce})
        EXPECT_EQ(Tiling(rule(object, nullptr)), "nesw");
}

TEST_F(TileJointsTest, GroundJoinsSolidGroundThatStandsStill) {
    // The last row is y = 0. The gap at (2, 0) is diagonal to ground[1, 1], which gives it only an
    // inner corner, but it opens the south side of ground[2, 1]. The breakable tile at (3, 2)
    // counts as a gap too, hence the corner_ne there.
    Build({"...b", "....", "R. ."}, {{'b', "ground_breakable"}});
    const std::pair<const char*, const char*> cases[] = {
        {"ground[0, 0]", "sw"},          {"ground[0, 1]", "w"},           {"ground[1, 0]", "es"},
        {"ground[1, 1]", "c corner_es"}, {"ground[2, 1]", "s corner_ne"}, {"ground[3, 1]", "ne corner_sw"},
        {"ground[2, 2]", "ne"},
    };
    for (const auto& [id, tiling] : cases) {
        EXPECT_EQ(TilingOf(id, TileJointRules::OfGround), tiling) << id;
        EXPECT_EQ(StoredTilingOf(id, TileJointRules::OfGround), tiling) << id;
    }
    // The removed tile was the southern neighbour of ground[0, 1] and diagonal to ground[1, 1], so
    // one gets an open side and the other a second corner.
    RemoveGround("ground[0, 0]");
    EXPECT_EQ(TilingOf("ground[1, 1]", TileJointRules::OfGround), "c corner_sw corner_es");
    EXPECT_EQ(TilingOf("ground[0, 1]", TileJointRules::OfGround), "sw");
}

TEST_F(TileJointsTest, MovingGroundJoinsOnlyWhatMovesWithIt) {
    Build({"R....", "aab.."}, {{'a', "ground"}, {'b', "ground"}}, [this](LevelDefinition& moving) {
        Random random(1);
        // The first two tiles share one linked movement and join each other. The third gets an
        // equal movement of its own, which is not enough to join them, and the resting row above
        // stays apart from all three.
        moving.LinkGroundIds(std::vector<std::string>{"a", "aA"}, "a", PositionalMovement(Coordinate(0, -2)), random);
        Object("b")->positionalMovement.emplace(Coordinate(0, -2));
    });
    EXPECT_EQ(TilingOf("a", TileJointRules::OfGround), "nsw");
    EXPECT_EQ(TilingOf("aA", TileJointRules::OfGround), "nes");
    EXPECT_EQ(TilingOf("b", TileJointRules::OfGround), "nesw");
    EXPECT_EQ(TilingOf("ground[1, 1]", TileJointRules::OfGround), "ns");
}

TEST_F(TileJointsTest, WallsJoinTheSameKindUnlessItBurns) {
    // Ids are numbered from the bottom row upwards: w is at (0, 0), wA at (0, 1) and wB at (1, 1).
    // The walls marked # are of another kind, so wB is open to the south and wA has a corner
    // there.
    Build({"wwwR", "www.", "w##."}, {{'w', "wall_wood"}});
    EXPECT_EQ(TilingOf("wB", TileJointRules::OfWall), "s");
    EXPECT_EQ(TilingOf("wA", TileJointRules::OfWall), "w corner_es");
    EXPECT_EQ(TilingOf("#", TileJointRules::OfWall), "nsw");
    // A burning wall no longer joins its neighbours, so wB opens to the west, where wA stands.
    Entity("wA")->burnableComponent->AffectByEntity(*Entity("R"));
    EXPECT_EQ(TilingOf("wB", TileJointRules::OfWall), "sw");
    EXPECT_EQ(StoredTilingOf("wB", TileJointRules::OfWall), "s") << "the joints of a stored level must ignore fire";
}

TEST_F(TileJointsTest, IceJoinsFrozenIceOnStillGround) {
    Build({"Riii"}, {{'i', "ground_ice"}});
    EXPECT_EQ(TilingOf("iA", TileJointRules::OfGroundIce), "ns");
    // With this flag set, OfGroundIce no longer joins the first ice tile, and its neighbour opens
    // to the west. OfSameKind looks only at the kind and still joins them.
    Entity("i")->freezableComponent->skipUpdates = true;
    EXPECT_EQ(TilingOf("iA", TileJointRules::OfGroundIce), "nsw");
    EXPECT_EQ(TilingOf("iA", TileJointRules::OfSameKind), "ns");
    EXPECT_EQ(StoredTilingOf("i", TileJointRules::OfGroundIce), "nsw");
}

TEST_F(TileJointsTest, RiversListTheSidesWhereWaterComesIn) {
    Build({" e ", "enw", "Rs."}, {{'e', "~river"}, {'w', "~river"}, {'n', "~river"}, {'s', "~river"}},
          [this](LevelDefinition&) {
              Object("e")->SetStartDirection(Direction::East);
              Object("eA")->SetStartDirection(Direction::East);
              Object("w")->SetStartDirection(Direction::West);
              Object("n")->SetStartDirection(Direction::North);
              Object("s")->SetStartDirection(Direction::North);
          });
    const LevelEntityTracker tracker(game.Environment());
    const auto intakes = [&](std::string_view id) {
        return TileJointRules::IntakeDirectionsString(*Entity(id)->tileObject, &tracker);
    };
    // Three rivers flow into n: w from the east, s from the south and e from the west. The river
    // to its north flows away to the east, so it is not listed.
    EXPECT_EQ(intakes("n"), "esw");
    EXPECT_EQ(intakes("eA"), "s");
    // Nothing flows into e, which is written as "c". The same holds if there is nothing to look up
    // neighbours in.
    EXPECT_EQ(intakes("e"), "c");
    EXPECT_EQ(TileJointRules::IntakeDirectionsString(*Object("n"), nullptr), "c");
}

TEST(RiverTilesetComponent, LetsWaterInWhereRiversEnd) {
    struct Case {
        const char* directions;
        float rotation;
        bool west, east, south;
    };
    // The flags name sides of the picture before it is rotated, so a direction has to be turned
    // back first: w at 90 degrees becomes south. With "c" no river flows in, and the south side is
    // used.
    constexpr Case Cases[] = {
        {"ew", 0, true, true, false},  {"c", 0, false, false, true},  {"sw", 0, true, false, true},
        {"s", 0, false, false, true},  {"n", 90, true, false, false}, // a river that flows east has north on its left
        {"w", 90, false, false, true},
    };
    for (const Case& c : Cases) {
        const auto intakes = RiverTilesetComponent::IntakesFor(c.directions, c.rotation);
        SCOPED_TRACE(c.directions);
        EXPECT_EQ(intakes.west, c.west);
        EXPECT_EQ(intakes.east, c.east);
        EXPECT_EQ(intakes.south, c.south);
    }
}

} // namespace warren
