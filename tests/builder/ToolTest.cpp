// Calls the builder's tools directly with pointer events.

#include "BuilderTest.h"

#include "builder/operations/MovementOperations.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/EraseTool.h"
#include "builder/tools/MoveAndEditTool.h"

namespace warren {
namespace {

// The tools are optional because they need the manager, which exists only after Open. A test can
// also destroy and create them again. `isTouch` decides for all later pointers whether they come
// from a finger or a mouse.
struct ToolTest : BuilderTest {
    std::optional<MoveAndEditTool> hand;
    std::optional<EraseTool> eraser;
    bool isTouch = false;

    void SetUp() override {
        Open();
        hand.emplace(*manager);
        eraser.emplace(*manager);
    }

    BuilderPointer At(Coordinate cell) const {
        BuilderPointer pointer;
        pointer.cell = cell;
        pointer.world = LevelEnvironment::CenterForCoordinate(cell);
        pointer.isTouch = isTouch;
        return pointer;
    }

    void Click(BuilderTool& tool, const BuilderPointer& pointer) {
        // A finger can't hover, so on touch screens the press is the first thing that a tool
        // learns about the cell.
        if (!isTouch)
            tool.Hover(pointer);
        tool.Press(pointer);
        tool.Release(pointer);
        tool.Click(pointer);
    }

    // Sends only the given cells, not those between them, so the tool has to fill the gaps itself.
    // The first cell also arrives as a drag, after the press.
    void Drag(BuilderTool& tool, const std::vector<Coordinate>& way) {
        tool.Press(At(way.front()));
        tool.BeginDrag(At(way.front()));
        for (const Coordinate cell : way)
            tool.Drag(At(cell));
        tool.Release(At(way.back()));
        tool.EndDrag(At(way.back()));
    }

    // Returns how many steps could be undone, which shows how many steps the actions before were
    // recorded as.
    int UndoAll() {
        int steps = 0;
        for (; manager->CanUndo(); ++steps)
            manager->Undo();
        return steps;
    }
};

TEST_F(ToolTest, AClickPlacesTheHeldObject) {
    hand->TakeNew("gold");
    Click(*hand, At({1, 1}));
    // The cell was empty, so the coin brought its own ground. Both disappear with a single undo.
    EXPECT_EQ(NamesAt({1, 1}), "ground gold");
    EXPECT_FALSE(hand->IsMoving());
    EXPECT_EQ(UndoAll(), 1);
    EXPECT_EQ(NamesAt({1, 1}), "");
}

TEST_F(ToolTest, PaintingByADragLeavesNoGapsAndIsOneStep) {
    hand->TakeNew("ground");
    // The cells (3, 0) and (5, 1) checked below aren't in this list. They have ground only because
    // the tool connects the corners.
    Drag(*hand, {{0, 0}, {5, 0}, {5, 2}});
    for (const Coordinate cell : {Coordinate{0, 0}, {3, 0}, {5, 0}, {5, 1}, {5, 2}})
        EXPECT_EQ(NamesAt(cell), "ground") << cell.x << "," << cell.y;
    EXPECT_EQ(hand->NameInHand(), "ground");
    Drag(*hand, {{0, 0}, {5, 0}}); // changes nothing, because there is ground already
    EXPECT_EQ(UndoAll(), 1);
}

TEST_F(ToolTest, ARiverHeldOverLandIsReported) {
    hand->TakeNew("ground");
    Drag(*hand, {{2, 2}, {3, 2}});
    // Both ways are tried, because Click sends no hover for a finger and the tool must notice the
    // land from the press alone.
    for (const bool byFinger : {false, true}) {
        isTouch = byFinger;
        hand->TakeNew("river");
        Click(*hand, At({2, 2}));
        EXPECT_TRUE(hand->IsUnderLand()) << byFinger;
        Click(*hand, At({2, 3}));
        EXPECT_FALSE(hand->IsUnderLand()) << byFinger;
    }
}

TEST_F(ToolTest, ClicksOnLandLeaveNoGap) {
    hand->TakeNew("ground");
    Drag(*hand, {{0, 0}, {3, 0}});
    // With an empty hand, the following clicks act on the ground that is there instead of painting
    // more of it.
    hand->Cancel();
    Click(*hand, At({0, 0}));
    Click(*hand, At({2, 0}));
    EXPECT_EQ(NamesAt({0, 0}), "ground");
    // Only the painting is a step. Clicks that pick up ground and leave it in place add none.
    EXPECT_EQ(UndoAll(), 1);
}

TEST_F(ToolTest, AHeldObjectCanBeMovedDeletedOrPutBack) {
    hand->TakeNew("crate_stone");
    Click(*hand, At({1, 1}));
    const std::string id = Definition().TileObjectWithName("crate_stone").object->id;

    Drag(*hand, {{1, 1}, {2, 3}});
    EXPECT_EQ(NamesAt({1, 1}), "ground");
    EXPECT_EQ(NamesAt({2, 3}), "ground crate_stone");
    // The same id must still exist, so the crate was moved and not replaced by a new one.
    EXPECT_TRUE(Definition().TileObjectWithId(id, false));

    Click(*hand, At({2, 3}));
    EXPECT_EQ(NamesAt({2, 3}), "ground");
    hand->Cancel();
    EXPECT_EQ(NamesAt({2, 3}), "ground crate_stone");

    // The column -2 is outside the grid, and an object dropped there is deleted.
    Drag(*hand, {{2, 3}, {-2, 3}});
    EXPECT_FALSE(Definition().TileObjectWithId(id, false));
    // These are placing, moving and deleting. Picking up the crate and cancelling left no step.
    EXPECT_EQ(UndoAll(), 3);
}

TEST_F(ToolTest, AGateIsRefusedWhereWaterSurroundsTheCellInFrontOfIt) {
    // The gate stands at (2, 3) and the cell in front of it is (2, 2). It needs land on a
    // neighbour of that cell, which is (1, 2), (3, 2) or (2, 1).
    const struct {
        Coordinate cell;
        Coordinate land;
        bool isPlaced;
    } cases[] = {
        {{2, 3}, {1, 3}, false}, // land beside the gate, but not beside the cell in front of it
        {{2, 3}, {2, 2}, false}, // land only on the cell in front of the gate
        {{2, 3}, {1, 2}, true},  {{2, 3}, {3, 2}, true},
        {{2, 3}, {2, 1}, true},  {{2, 0}, {1, 0}, false}, // the cell in front of the gate would be outside the grid
    };
    for (const auto& [cell, land, isPlaced] : cases) {
        SCOPED_TRACE(testing::Message() << "land at " << land.x << "," << land.y);
        // The tool refers to the manager, which Open replaces, so the old tool has to go first.
        hand.reset();
        Open();
        hand.emplace(*manager);
        int refusals = 0;
        hand->onRefused.AddForever([&refusals] { ++refusals; });
        Place("ground", land);
        hand->TakeNew("portal_wall_community");
        Click(*hand, At(cell));
        EXPECT_EQ(NamesAt(cell), isPlaced ? "ground portal_wall_community" : "");
        EXPECT_EQ(refusals, isPlaced ? 0 : 1);
    }
}

TEST_F(ToolTest, TakingANewObjectPutsBackTheHeldOne) {
    Place("gold", {1, 1});
    Click(*hand, At({1, 1}));
    ASSERT_TRUE(hand->IsMovingFromEnvironment());
    hand->TakeNew("crate_wood");
    EXPECT_EQ(NamesAt({1, 1}), "ground gold");
    Click(*hand, At({2, 1}));
    // Unlike the coin, a wooden crate gets no ground of its own here.
    EXPECT_EQ(NamesAt({2, 1}), "crate_wood");
}

TEST_F(ToolTest, ALevelNeverHasMoreThanThreeCoins) {
    const auto coins = [this] { return Definition().TileObjectsWithName("gold").size(); };
    for (const int x : {1, 2, 3}) {
        hand->TakeNew("gold");
        Click(*hand, At({x, 1}));
    }
    Click(*hand, At({1, 1}));
    hand->TakeNew("gold"); // puts the held coin back, and takes no fourth one
    Click(*hand, At({4, 1}));
    EXPECT_EQ(NamesAt({1, 1}), "ground gold");
    EXPECT_EQ(coins(), 3u);

    // Undo leaves two coins, so a new one may be taken. Redo then brings back the third while the
    // hand is full, so the limit must be checked again when the coin is placed.
    manager->Undo();
    hand->TakeNew("gold");
    manager->Redo();
    Click(*hand, At({5, 1}));
    EXPECT_EQ(coins(), 3u);

    manager->Undo();
    // A coin inside a crate counts as well: two on tiles and one in here make three. Copying the
    // crate must therefore not copy its coin.
    const TileObjectPtr crate = Make("crate_wood", {1, 3});
    crate->containedObject = ContainedTileObject{"coin", "gold", {}};
    manager->Do(std::make_unique<PlaceOperation>(*crate));
    Click(*hand, At({1, 3}));
    BuilderPointer copying = At({2, 3});
    copying.command = true;
    Click(*hand, copying);
    Click(*hand, At({3, 3}));
    EXPECT_EQ(NamesAt({3, 3}), "crate_wood");
    EXPECT_EQ(coins(), 3u);
}

TEST_F(ToolTest, MovingAPartOfABlockKeepsItsPathWithinTheGrid) {
    Place("ground", {1, 1}, "a");
    Place("ground", {2, 1}, "b");
    // Joins both tiles to one block, whose path leads ten cells along the y axis.
    manager->Do(std::make_unique<ToggleLinkedGroundIdsOperation>(*Definition().TileObjectWithId("a", false), "b",
                                                                 PositionalMovement({0, 10})));
    Drag(*hand, {{2, 1}, {2, 8}});
    const LinkedGroundGroup* block = Definition().GetLinkedGroundGroup("a");
    ASSERT_TRUE(block);
    // The moved tile is now in row 8. Ten more cells would end in row 18, outside the grid, so the
    // path is cut to six and ends in row 14.
    EXPECT_EQ(block->positionalMovement->vector, Coordinate(0, 6));

    // When the block loses its path, neither tile may keep one of its own.
    manager->Do(std::make_unique<SetGroupPositionalMovementOperation>(block->id, std::nullopt));
    for (const char* id : {"a", "b"})
        EXPECT_FALSE(Definition().HasPositionalMovement(*Definition().TileObjectWithId(id, false))) << id;
}

TEST_F(ToolTest, PlacingAHoleAlsoPlacesItsPartnerInOneStep) {
    hand->TakeNew("hole");
    Click(*hand, At({1, 1}));
    // The first hole is placed, but the action isn't finished: the hand now holds the partner.
    // Cancelling takes back both and leaves nothing to undo.
    EXPECT_EQ(hand->NameInHand(), "hole");
    EXPECT_TRUE(hand->HoldsPartner());
    hand->Cancel();
    EXPECT_EQ(NamesAt({1, 1}), "");
    EXPECT_FALSE(manager->CanUndo());

    hand->TakeNew("hole");
    Click(*hand, At({1, 1}));
    Click(*hand, At({3, 1}));
    EXPECT_FALSE(hand->IsMoving());
    EXPECT_TRUE(Definition().GetUnlinkedHoleObjects().empty());
    EXPECT_EQ(Definition().LinkedHoleIdPairs().size(), 1u);

    Drag(*hand, {{1, 1}, {20, 20}});
    EXPECT_TRUE(Definition().TileObjectsWithName("hole").empty());
    // One step for placing the pair and one for removing it, although each concerns two holes.
    EXPECT_EQ(UndoAll(), 2);
}

// On touch screens, holes are placed one by one, so the last hole can be without a partner.
TEST_F(ToolTest, AHoleWithoutAPartnerIsNotErasedWithOthers) {
    isTouch = true;
    // The first two holes become partners, and the third stays alone.
    for (const Coordinate cell : {Coordinate(1, 1), Coordinate(2, 1), Coordinate(4, 1)}) {
        hand->TakeNew("hole");
        Click(*hand, At(cell));
    }
    isTouch = false;
    Drag(*hand, {{1, 1}, {20, 20}});
    EXPECT_EQ(NamesAt({2, 1}), "ground") << "the partner of a removed hole must be removed too";
    EXPECT_EQ(NamesAt({4, 1}), "ground hole");
    manager->Undo();
    // The undo has brought the pair back, so the eraser has to pass the same check as the drag out
    // of the grid.
    Click(*eraser, At({1, 1}));
    EXPECT_EQ(NamesAt({2, 1}), "ground") << "the partner of a removed hole must be removed too";
    EXPECT_EQ(NamesAt({4, 1}), "ground hole");
}

TEST_F(ToolTest, AFingerPansTheViewUnlessItHoldsAnObject) {
    isTouch = true;
    // There is an object in this cell, but a finger that holds nothing still moves the view. Only
    // the long press below picks the object up.
    EXPECT_FALSE(hand->WantsDrag(At({7, 7})));
    EXPECT_EQ(hand->LongPress(At({0, 0})), BuilderTool::LongPressResult::Zooms);
    ASSERT_EQ(hand->LongPress(At({7, 7})), BuilderTool::LongPressResult::Holds);
    BuilderMarks marks;
    hand->Draw(marks);
    EXPECT_EQ(marks.held.size(), 1u);
    hand->Cancel();

    hand->TakeNew("ground");
    EXPECT_TRUE(hand->WantsDrag(At({0, 0})));
    Drag(*hand, {{0, 0}, {2, 0}});
    EXPECT_EQ(NamesAt({2, 0}), "ground");
    BuilderMarks after;
    hand->Draw(after);
    EXPECT_TRUE(after.held.empty()); // nothing is shown, because no finger touches the screen
}

TEST_F(ToolTest, ErasingByADragIsOneStep) {
    const std::string before = Definition().ToJson();
    const Coordinate middle = Definition().TileObjectWithName("rabbit").object->startCoordinate;
    // The test expects all tiles of the new level to be in the rabbit's column, so one drag along
    // it leaves nothing.
    Drag(*eraser, {{middle.x, 0}, {middle.x, 14}});
    EXPECT_TRUE(Definition().Tiles().empty());
    manager->Undo();
    // Comparing the whole JSON shows that a single undo restores every property, not just the
    // tiles.
    EXPECT_EQ(Definition().ToJson(), before);
    EXPECT_FALSE(manager->CanUndo());
}

} // namespace
} // namespace warren
