/*
 * Checks how fire, ice and rivers act on the ground and on whatever stands on it. The tests place
 * elements in one-row levels, apply fire directly or let the rabbit walk into them, and then look
 * at the ground, the surviving entities or the distance travelled. Effects and toggles need some
 * ticks to play out, so the checks come after a fixed wait or a counted loop.
 */
#include "LevelFixture.h"
#include "simulation/ToggleSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {
namespace {

struct ElementsTest : LevelFixture {
    const GroundComponent& GroundAt(Coordinate cell) {
        return *game.Environment().GroundEntityAtStartCoordinate(cell)->groundComponent;
    }
    // Passes the entity for both arguments and then ticks, because the toggle is only queued by
    // the call.
    void Toggle(const std::string& id) {
        game.Environment().toggleSystem->QueueToggle(*Entity(id), *Entity(id));
        Tick(3);
    }
};

TEST_F(ElementsTest, FireMeltsASheetOfIceAndThenDestroysIt) {
    Build({"Ri"}, {{'i', "ground_ice"}});
    Tick(20);
    BurnableComponent& fire = *Entity("i")->burnableComponent;
    // The first fire leaves the sheet unburnt and the ground slippery; the second one removes the
    // sheet within 40 ticks.
    fire.AffectByEntity(*Entity("R"));
    EXPECT_FALSE(BurnableComponentExtensions::IsBurning(Entity("i")));
    EXPECT_TRUE(GroundAt({1, 0}).isSlippery);

    fire.AffectByEntity(*Entity("R"));
    Tick(40);
    EXPECT_FALSE(Entity("i"));
    EXPECT_FALSE(GroundAt({1, 0}).isSlippery);
}

TEST_F(ElementsTest, AFireCrownMeltsAWallOfIce) {
    Build({"RFi."}, {{'F', "crown_fire"}, {'i', "wall_ice"}});
    std::string decals;
    // Declared after the string that its callback writes to, so it is destroyed before that
    // string.
    const Subscription cues = game.Environment().onCue.Add([&decals](const Cue& cue) {
        if (cue.kind == Cue::Kind::Decal)
            decals += cue.name;
    });
    Move("EE");
    Tick(20);
    EXPECT_EQ(CellOf("R"), Coordinate(1, 0));
    EXPECT_FALSE(Entity("i"));
    // The names are joined without a separator, so this also proves that there was exactly one
    // decal.
    EXPECT_EQ(decals, "puddle");
    Move("EE");
    EXPECT_EQ(CellOf("R"), Coordinate(3, 0));
}

TEST_F(ElementsTest, IceGroundMeltsToPlainGround) {
    Build({"Ri"}, {{'i', "ground_breakable_ice"}});
    Tick(20);
    BurnableComponent& fire = *Entity("i")->burnableComponent;
    fire.AffectByEntity(*Entity("R"));
    EXPECT_TRUE(GroundAt({1, 0}).isSlippery);
    fire.AffectByEntity(*Entity("R"));
    Tick(60);
    // Unlike the sheet of ground_ice, this entity has to outlive the fire and lose only its
    // slipperiness.
    ASSERT_TRUE(Entity("i"));
    EXPECT_FALSE(GroundAt({1, 0}).isSlippery);
}

TEST_F(ElementsTest, APitAffectsEntitiesOnlyWhileItIsOn) {
    Build({"Rp."}, {{'p', "element_pit_fire"}}, [](LevelDefinition& definition) {
        definition.TileObjectWithId("p", false)->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
    });
    Move("E");
    Tick(5);
    EXPECT_FALSE(BurnableComponentExtensions::IsBurning(Entity("R")));

    // The rabbit already stands on the pit, so switching it on must also affect entities that
    // arrived earlier.
    Toggle("p");
    EXPECT_TRUE(BurnableComponentExtensions::IsBurning(Entity("R")));
    EXPECT_TRUE(BurnableComponentExtensions::IsBurning(Entity("p")));
    Tick(60);
    EXPECT_EQ(Result(), EndResult::Lose);
    EXPECT_TRUE(Entity("p"));
}

TEST_F(ElementsTest, AnIcePitFreezesTheRabbit) {
    Build({"Ri."}, {{'i', "element_pit_ice"}});
    Move("E");
    EXPECT_FALSE(game.Move(Direction::East));
    Tick(2);
    EXPECT_TRUE(FreezableComponentExtensions::IsAnimationFrozen(Entity("R")));
    // Switching the pit off does not thaw a rabbit that it has already frozen.
    Toggle("i");
    EXPECT_TRUE(FreezableComponentExtensions::IsAnimationFrozen(Entity("R")));
}

TEST_F(ElementsTest, TheSpeedOfARiverDecidesHowFastItCarriesObjects) {
    // Speed 7 is expected to behave like speed 1.
    for (const auto& [speed, ticksATile] : {std::pair(1, 48), {2, 32}, {3, 16}, {7, 48}}) {
        Build({"Rcrrr"}, {{'c', "crate_wood"}, {'r', "~river"}}, [speed](LevelDefinition& definition) {
            for (const char* id : {"r", "rA", "rB"}) {
                const TileObjectPtr river = definition.TileObjectWithId(id, false);
                river->SetStartDirection(Direction::East);
                river->speed = speed;
            }
        });
        Move("E");
        int ticks = 0;
        // The push leaves the crate in cell 2, so it drifts two tiles, from 2.5 to 4.5. The limit
        // of 500 ends the loop if the crate gets stuck, and the check below then fails.
        while (Entity("c")->WorldCenter().x < 4.5f && ++ticks < 500)
            Tick();
        // The tolerance still keeps the speeds apart: 16 ticks a tile allows 20 to 44, 32 allows
        // 52 to 76 and 48 allows 84 to 108.
        EXPECT_NEAR(ticks, 2 * ticksATile, 12) << speed;
    }
}

TEST_F(ElementsTest, ItemsOnFloatingObjectsMoveWithThem) {
    Build({"Rcrrr"}, {{'c', "crate_wood"}, {'r', "~river"}}, [](LevelDefinition& definition) {
        for (const char* id : {"r", "rA", "rB"})
            definition.TileObjectWithId(id, false)->SetStartDirection(Direction::East);
    });
    Move("E");
    Tick(5);
    const LevelEntity* gold = game.Environment().AddLevelEntity("gold", CellOf("c"));
    const float x = Entity("c")->WorldCenter().x;
    Tick(60);
    // Equal centres would prove nothing if the crate had not drifted by more than a tile.
    ASSERT_GT(Entity("c")->WorldCenter().x, x + 1);
    EXPECT_EQ(gold->WorldCenter(), Entity("c")->WorldCenter());
}

} // namespace
} // namespace warren
