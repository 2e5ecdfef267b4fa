/*
 * Checks which objects a cell holds after something is placed, moved or erased, and which objects
 * are reported as faulty. Each test opens a new level and mostly edits it through the manager, so
 * the undo steps are covered along with the result. A few tests change the definition directly, to
 * reach states that placing would not produce. Cells are compared by the names of their objects,
 * joined by spaces.
 */
#include "builder/BuilderTest.h"
#include "builder/BuilderValidation.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/operations/TileOperations.h"

namespace warren {
namespace {

struct Placing : BuilderTest {};

struct PlacingCase {
    std::vector<std::string> before; // objects that are on the cell already, in the order of placing
    std::string placed;
    std::string after;
    Theme theme = Theme::Forest;
};

TEST_F(Placing, ReplacesObjectsInTheWayAndAddsGround) {
    const PlacingCase cases[] = {
        {{}, "wall_wood", "ground wall_wood"},
        {{"ground"}, "wall_wood", "ground wall_wood"},
        {{"ground_breakable"}, "goat", "ground goat"},           // a goat needs solid ground
        {{"ground_breakable"}, "gold", "ground_breakable gold"}, // gold can lie on breakable ground
        {{"rabbit"}, "ground_breakable", "ground_breakable rabbit"},
        {{"ground_ice"}, "wall_wood", "ground ground_ice wall_wood"},
        {{"wall_wood"}, "ground_ice", "ground ground_ice wall_wood"},
        {{"plate_wood"}, "gold", "ground gold"},
        {{"gold"}, "plate_wood", "ground plate_wood"},
        {{"ground_ice"}, "gold", "ground ground_ice gold"},
        {{"wall_wood"}, "ground_breakable", "ground_breakable"},
        {{"wall_wood"}, "ground", "ground wall_wood"},
        {{"wall_wood"}, "crate_stone", "ground crate_stone"},
        {{"plate_wood"}, "crate_stone", "ground plate_wood crate_stone"}, // the plate stays, because a crate can move
        {{"plate_wood"}, "wall_wood", "ground wall_wood"},
        {{"wall_wood"}, "plate_wood", "ground plate_wood"},
        {{"gold"}, "goat", "ground goat"},
        {{"goat"}, "gold", "ground gold"},
        {{"goat"}, "wall_shield", "ground goat wall_shield"},
        {{}, "crate_wood", "crate_wood"}, // the crate floats, so it needs no ground
        {{}, "crate_wood", "ground crate_wood", Theme::Hell},
        {{"crate_wood"}, "ground", "ground"}, // the ground replaces the floating crate
    };
    for (const auto& [before, placed, after, theme] : cases) {
        SCOPED_TRACE(placed + " on " + testing::PrintToString(before));
        // Each case gets a new level, because objects or undo steps of the case before would
        // distort the result.
        Open(theme);
        for (const std::string& name : before)
            Place(name, {2, 3});
        Place(placed, {2, 3});
        EXPECT_EQ(NamesAt({2, 3}), after);
        manager->Undo();
        // Each object in `before` was placed in a step of its own, and no case lists more than
        // one. For an empty cell, a wall and the ground added below it must therefore vanish
        // together, leaving nothing to undo.
        EXPECT_EQ(context->undoManager.CanUndo(), !before.empty()) << "one undo must revert the whole placement";
    }
}

TEST_F(Placing, MovesAnObjectThatALevelHasOnlyOnce) {
    Open();
    Place("rabbit", {1, 1});
    EXPECT_EQ(NamesAt({7, 6}), "ground");
    EXPECT_EQ(NamesAt({1, 1}), "ground rabbit");

    Place("crate_stone", {2, 3}, "crate");
    manager->Do(std::make_unique<SetContainedObjectOperation>(
        *Definition().TileObjectWithId("crate", false),
        ContainedTileObject{.id = "inside", .name = "rabbit", .startFeatureMask = {}}));
    // Contents count as well: putting the rabbit into the crate takes it away from its cell, and
    // placing it again empties the crate.
    EXPECT_EQ(NamesAt({1, 1}), "ground");
    Place("rabbit", {1, 1});
    EXPECT_FALSE(Definition().TileObjectWithId("crate", false)->HasContainedObject());
    EXPECT_EQ(manager->EntityCount("rabbit"), 1);
}

TEST_F(Placing, ReportsABlockedGate) {
    Open();
    // Without this, a missing required entity could be reported instead of the gate.
    manager->GetEditedLevel().requiredEntityNames.clear(); // as in a lobby, where no kind is required
    Place("portal_wall_community", {2, 3}, "gate");
    EXPECT_FALSE(manager->FinalizeLevelDefinition());
    // Turns the optional error into an id, so that a missing error fails the comparison instead of
    // being dereferenced.
    const auto faultyId = [this] {
        const auto error = manager->FinalizeLevelDefinition();
        return error ? error->objectId : "";
    };
    // Inserts the tree directly into the definition, past the manager and its rules for placing.
    Definition().Insert(Make("tree", {2, 2}, "tree")); // older versions may have allowed a tree in front of a gate
    EXPECT_EQ(faultyId(), "tree");
    manager->Do(std::make_unique<EraseTilesOperation>(std::vector{Coordinate(2, 2)}));
    // Erasing the cell took its ground along with the tree, so now the gate itself is at fault.
    EXPECT_EQ(faultyId(), "gate");
}

TEST_F(Placing, ReportsObjectsThatCannotFloatInAnotherTheme) {
    Open();
    Place("crate_wood", {2, 3}, "crate");
    EXPECT_FALSE(manager->FindObjectThatCannotFloat());
    // The crate was placed without ground, which the first theme allows. Changing the theme alone
    // leaves it where it is.
    Definition().theme = Theme::Hell;
    const auto sunk = manager->FindObjectThatCannotFloat();
    ASSERT_TRUE(sunk);
    EXPECT_EQ(sunk->objectId, "crate");
    (void)manager->FinalizeLevelDefinition();
    EXPECT_EQ(NamesAt({2, 3}), "") << "the reported crate must be removed";
}

TEST_F(Placing, ErasingGroundErasesWhatStandsOnIt) {
    Open();
    Place("crate_stone", {2, 3});
    Place("plate_wood", {2, 3});
    Place("crate_stone", {2, 3});
    // Stops here if the three objects aren't stacked, as the rest would prove nothing about what
    // stands on the ground.
    ASSERT_EQ(NamesAt({2, 3}), "ground plate_wood crate_stone");
    Erase(Definition().TileAtCoordinate({2, 3})->GroundObject()->id);
    EXPECT_EQ(NamesAt({2, 3}), "");
    // A single undo must bring back all three objects, so the erasure has to be one step.
    manager->Undo();
    EXPECT_EQ(NamesAt({2, 3}), "ground plate_wood crate_stone");
}

TEST_F(Placing, RecordsNoStepIfNothingChanges) {
    Open();
    Place("ground", {-1, 3});
    Place("ground", {3, 15});
    // The goat is made but not inserted, so the operation refers to an id that the level lacks.
    // The empty group below has nothing to do either.
    manager->Do(std::make_unique<RotateOperation>(*Make("goat", {1, 1}, "gone"), 90.f));
    manager->Do(std::make_unique<GroupedBuilderOperation>(GroupedBuilderOperation::Operations()));
    EXPECT_FALSE(manager->CanUndo());
}

TEST_F(Placing, AssignsANewIdIfTheIdIsInUse) {
    Open();
    Place("goat", {1, 1}, "goat");
    Place("goat", {2, 2}, "goat");
    EXPECT_EQ(manager->EntityCount("goat"), 2);
    // The id must still lead to the first goat, so it is the second one that gets a new id.
    EXPECT_EQ(Definition().TileObjectWithId("goat", false)->startCoordinate, Coordinate(1, 1));
}

} // namespace
} // namespace warren
