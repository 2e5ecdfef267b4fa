// Sends mouse and touch input to the tools and checks the level.

#include "BuilderTest.h"
#include "PointerScript.h"

#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/options/ObjectOptions.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/EraseTool.h"
#include "builder/tools/MoveAndEditTool.h"

#include <functional>

namespace warren {
namespace {

using Button = BuilderPointer::Button;

// In the level, the exit is at (7, 8) and the rabbit at (7, 6).
struct GestureTest : BuilderTest {
    // The pointer id that stands for the mouse. The tests use ids 1 and 2 for fingers, and Click()
    // hovers only with this id.
    static constexpr int Mouse = 0;

    ScriptedView view;
    std::optional<PointerGestures> gestures;
    std::optional<MoveAndEditTool> hand;
    std::optional<EraseTool> eraser;
    // Cells reported by onEditTile, in the order of the reports. Begin() doesn't clear it, so it
    // covers the whole test.
    std::vector<Coordinate> edited;

    void SetUp() override { Begin(); }

    // Opens the level anew, so that one test can play several gestures from the same start. The
    // tools are built on *manager, so they are dropped before Open() and made again after it. The
    // hand is the tool in use until a test sets another.
    void Begin() {
        hand.reset();
        eraser.reset();
        Open();
        // Clears held keys and the counts of pans and zooms that an earlier gesture left in the
        // view.
        view = {};
        gestures.emplace(view);
        hand.emplace(*manager);
        hand->onEditTile.AddForever([this](Coordinate cell) { edited.push_back(cell); });
        eraser.emplace(*manager);
        gestures->SetTool(*hand);
    }

    // Lets time pass in small steps, as frames would, instead of one jump. A wait of 0.6 seconds
    // takes about twelve steps.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= 0.05f)
            gestures->Advance(0.05f);
    }
    // A mouse hovers over the cell before it presses, but a finger has no position until it
    // touches. No time passes between press and release, so this can't turn into a long press.
    void Click(Coordinate cell, int finger = Mouse, Button button = Button::Left) {
        if (finger == Mouse)
            gestures->Hover(view.At(cell, Mouse), 0.01f);
        gestures->Press(view.At(cell, finger, button));
        gestures->Release(view.At(cell, finger, button));
    }
    // Covers only the middle of a drag. The caller presses first, and the drag stays open
    // afterwards, so that a test can cancel it or change the tool before the release.
    void BeginDrag(Coordinate from, Coordinate to, int finger = Mouse, Button button = Button::Left) {
        gestures->BeginDrag(view.At(from, finger, button));
        gestures->Drag(view.At(to, finger, button));
    }
    // secondsBefore is the time between the press and the first movement. The mouse needs none to
    // move an object, while a finger with an empty hand has to wait for a long press first.
    void Drag(Coordinate from, Coordinate to, int finger = Mouse, float secondsBefore = 0) {
        gestures->Press(view.At(from, finger));
        Wait(secondsBefore);
        BeginDrag(from, to, finger);
        gestures->Release(view.At(to, finger));
    }
    // The touch counterpart of a drag with shift: two fingers rest on opposite corners of a
    // rectangle until its tiles are selected.
    void HoldTwo(Coordinate from, Coordinate to) {
        gestures->Press(view.At(from, 1));
        gestures->Press(view.At(to, 2));
        Wait(0.6f);
        gestures->Release(view.At(from, 1));
        gestures->Release(view.At(to, 2));
    }

    // Returns how many steps were undone and leaves the level as it was before them. PutBack()
    // comes first, so that drags of selected tiles are finished and counted as a step.
    int UndoAll() {
        hand->PutBack();
        int steps = 0;
        for (; manager->CanUndo(); ++steps)
            manager->Undo();
        return steps;
    }
};

// Has to be longer than the time after which the gestures treat a press as long, or the touch
// cases below would end as taps or pans.
constexpr float LongPress = 0.6f;

// Plays each action by mouse and by touch, each time in a newly opened level, and compares the
// resulting JSON. Each action must also be exactly one undo step.
TEST_F(GestureTest, MouseAndTouchHaveTheSameResult) {
    struct Case {
        const char* name;
        std::function<void()> byMouse;
        std::function<void()> byTouch;
    };
    // These functions run only in the loop below, after Begin() has made new tools. They reach the
    // tools through the fixture's members, so they don't hold on to a tool that has been replaced.
    const Case cases[] = {
        {"move", [&] { Drag({7, 8}, {3, 3}); }, [&] { Drag({7, 8}, {3, 3}, 1, LongPress); }},
        {"move with clicks",
         [&] {
             // The first click picks up the exit and the second puts it down, which must equal a
             // single drag.
             Click({7, 8});
             Click({3, 3});
         },
         [&] { Drag({7, 8}, {3, 3}, 1, LongPress); }},
        {"throw away", [&] { Drag({7, 8}, {7, -2}); }, [&] { Drag({7, 8}, {7, -2}, 1, LongPress); }},
        {"place",
         [&] {
             hand->TakeNew("gold");
             Click({4, 4});
         },
         [&] {
             hand->TakeNew("gold");
             Click({4, 4}, 2);
         }},
        {"paint",
         [&] {
             hand->TakeNew("ground");
             Drag({1, 1}, {5, 3});
         },
         [&] {
             hand->TakeNew("ground");
             // There is no long press here, because a finger paints at once while the hand holds
             // ground.
             Drag({1, 1}, {5, 3}, 1);
         }},
        {"move tiles",
         [&] {
             // The corners can be given in any order. This selects x 6 to 8 and y 5 to 9, which
             // includes the rabbit and the exit. The drag from (7, 7) to (2, 6) then shifts the
             // block by (-5, -1), so the rabbit arrives at (2, 5) and the exit at (2, 7).
             view.shift = true;
             Drag({8, 9}, {6, 5});
             view.shift = false;
             Drag({7, 7}, {2, 6});
             hand->PutBack();
         },
         [&] {
             HoldTwo({6, 5}, {8, 9});
             Drag({7, 7}, {2, 6}, 1, LongPress);
             hand->PutBack();
         }},
        {"erase",
         [&] {
             gestures->SetTool(*eraser);
             // The stroke crosses both the rabbit's cell and the exit's cell, and still has to be
             // a single undo step.
             Drag({7, 5}, {7, 9});
         },
         [&] {
             gestures->SetTool(*eraser);
             Drag({7, 5}, {7, 9}, 1);
         }},
    };
    const std::string before = Definition().ToJson();
    for (const auto& [name, byMouse, byTouch] : cases) {
        SCOPED_TRACE(name);
        Begin();
        byMouse();
        const std::string json = Definition().ToJson();
        // Without this check, a gesture that does nothing by mouse and by touch would pass the
        // comparison.
        EXPECT_NE(json, before);
        EXPECT_EQ(UndoAll(), 1);
        EXPECT_EQ(Definition().ToJson(), before);
        Begin();
        byTouch();
        EXPECT_EQ(Definition().ToJson(), json);
        EXPECT_EQ(UndoAll(), 1);
    }
}

// The deeds run one after another in the same level without Begin(). Each must therefore leave the
// level, the undo history and the hand as it found them.
TEST_F(GestureTest, CancelledActionsChangeNothing) {
    const std::string before = Definition().ToJson();
    // After Cancel(), the pointer still sends a movement and a release, as a real one does when
    // its button is still down. Both must be ignored and not paint or drop anything at (1, 1).
    const auto cancel = [&](Coordinate from, Coordinate to) {
        gestures->Press(view.At(from, Mouse));
        BeginDrag(from, to);
        gestures->Cancel();
        gestures->Drag(view.At({1, 1}, Mouse));
        gestures->Release(view.At({1, 1}, Mouse));
    };
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"a drag from an empty cell to an object", [&] { Drag({7, 10}, {7, 8}); }},
        {"the same by touch", [&] { Drag({7, 10}, {7, 8}, 1); }},
        {"a press that ends over the interface",
         [&] {
             // No drag has begun, so a release outside the grid is neither a click on the exit nor
             // the gesture that throws an object away.
             gestures->Press(view.At({7, 8}, Mouse));
             gestures->Release(view.At({7, -1}, Mouse));
         }},
        {"a moved object, and the window is left", [&] { cancel({7, 8}, {3, 3}); }},
        {"a stroke, and the window is left",
         [&] {
             hand->TakeNew("ground");
             cancel({1, 1}, {5, 1});
         }},
        {"a stroke of the eraser, and the window is left",
         [&] {
             gestures->SetTool(*eraser);
             cancel({7, 5}, {7, 9});
             gestures->SetTool(*hand);
         }},
        {"moved tiles, and another tool",
         [&] {
             view.shift = true;
             Drag({6, 5}, {8, 9});
             view.shift = false;
             gestures->Press(view.At({7, 7}, Mouse));
             BeginDrag({7, 7}, {2, 2});
             // The tool changes in the middle of a drag, so the hand has to return the tiles
             // itself. The release then reaches the eraser, which must not erase the cell under
             // the pointer.
             gestures->SetTool(*eraser);
             gestures->Release(view.At({2, 2}, Mouse));
             gestures->SetTool(*hand);
         }},
        {"a taken object that can't stand there",
         [&] {
             // The hole can't replace the rabbit. The click has to leave the hand empty as well,
             // which IsMoving() checks below.
             hand->TakeNew("hole");
             Click({7, 6});
         }},
    };
    for (const auto& [name, deed] : deeds) {
        SCOPED_TRACE(name);
        deed();
        EXPECT_EQ(Definition().ToJson(), before);
        // The same JSON isn't enough: a change that was made and reverted could still leave an
        // empty step in the history.
        EXPECT_FALSE(manager->CanUndo());
        EXPECT_FALSE(hand->IsMoving());
    }
    EXPECT_TRUE(edited.empty());
}

TEST_F(GestureTest, ModifierKeysChangeWhatAClickDoes) {
    hand->TakeNew("crate_stone");
    // With this key held, a click puts down a crate and the hand keeps another. The third click is
    // made without the key, so it places the last crate and empties the hand.
    view.command = true;
    Click({3, 3});
    Click({4, 3});
    view.command = false;
    Click({5, 3});
    for (const Coordinate cell : {Coordinate{3, 3}, {4, 3}, {5, 3}})
        EXPECT_EQ(NamesAt(cell), "ground crate_stone");
    EXPECT_FALSE(hand->IsMoving());

    // A click with alt removes the upper object and leaves the ground below it.
    view.alt = true;
    Click({4, 3});
    EXPECT_EQ(NamesAt({4, 3}), "ground");
    view.alt = false;
    // Three crates placed and one removed make four steps, so clicks aren't merged as the drags of
    // selected tiles are.
    EXPECT_EQ(UndoAll(), 4);

    // A fourth coin isn't allowed.
    view.command = true;
    hand->TakeNew("gold");
    for (int32_t x = 0; x < 4; ++x)
        Click({x, 0});
    EXPECT_EQ(manager->EntityCount("gold"), 3);
}

TEST_F(GestureTest, TwoFingersPanTheViewAndATapEditsATile) {
    // The fingers start on the exit and on the rabbit. CanUndo() at the end of the test shows that
    // panning moved neither of them.
    gestures->Press(view.At({7, 8}, 1));
    gestures->Press(view.At({7, 6}, 2));
    BeginDrag({7, 8}, {8, 8}, 1);
    BeginDrag({7, 6}, {8, 6}, 2);
    gestures->Release(view.At({8, 8}, 1));
    gestures->Release(view.At({8, 6}, 2));
    EXPECT_GT(view.pans, 0);
    EXPECT_TRUE(edited.empty());

    Click({7, 8}, 1);
    // A tap edits a tile, but a left click picks up its object, so the mouse uses the right button
    // for editing.
    Click({7, 6}, Mouse, Button::Right);
    EXPECT_EQ(edited, (std::vector<Coordinate>{{7, 8}, {7, 6}}));

    gestures->Press(view.At({1, 1}, 1));
    Wait(LongPress);
    gestures->Release(view.At({1, 1}, 1));
    EXPECT_EQ(view.zooms, 1);
    EXPECT_FALSE(manager->CanUndo());
}

TEST_F(GestureTest, ALongPressCanStillBecomeADrag) {
    // The long press zooms first, and the same finger can then go on to pan. The hand holds
    // nothing that could be dragged along.
    Drag({1, 1}, {3, 1}, 1, LongPress);
    EXPECT_EQ(view.zooms, 1);
    EXPECT_GT(view.pans, 0);

    gestures->SetTool(*eraser);
    gestures->Press(view.At({7, 8}, 1));
    Wait(LongPress);
    gestures->Release(view.At({7, 8}, 1));
    EXPECT_FALSE(manager->CanUndo()) << "a long press without a drag must not erase anything";
    // Once the drag begins, the cell where the finger was pressed is erased too, not just the cell
    // it moves to.
    Drag({7, 8}, {7, 7}, 1, LongPress);
    EXPECT_EQ(NamesAt({7, 8}), "");
    EXPECT_EQ(NamesAt({7, 7}), "");
    // The one zoom is from the hand's long press at the start, so the eraser's long presses added
    // none.
    EXPECT_EQ(view.zooms, 1);
}

TEST_F(GestureTest, ALongMousePressIsNoClick) {
    const auto hold = [this](Coordinate cell) {
        gestures->Press(view.At(cell, Mouse));
        Wait(LongPress);
        gestures->Release(view.At(cell, Mouse));
    };
    // A short click here would pick up the exit.
    hold({7, 8});
    EXPECT_FALSE(hand->IsMoving());
    hand->TakeNew("gold");
    hold({4, 4});
    EXPECT_EQ(NamesAt({4, 4}), "ground gold") << "a long press must put down the carried object";
    gestures->SetTool(*eraser);
    hold({4, 4});
    EXPECT_EQ(NamesAt({4, 4}), "ground gold");
    EXPECT_EQ(view.zooms, 0);
}

TEST_F(GestureTest, OnlyTheRightButtonPansTheView) {
    for (const auto& [button, moves] :
         {std::pair(Button::Left, false), {Button::Middle, false}, {Button::Right, true}}) {
        // Starts each button at zero, so that pans by one button can't count for the next.
        view.pans = 0;
        gestures->Press(view.At({1, 1}, Mouse, button));
        BeginDrag({1, 1}, {3, 1}, Mouse, button);
        gestures->Release(view.At({3, 1}, Mouse, button));
        EXPECT_EQ(view.pans > 0, moves);
    }
}

TEST_F(GestureTest, DraggingWithCtrlCopiesTheObject) {
    Place("crate_stone", {3, 3}, "crate");
    view.command = true;
    Drag({3, 3}, {5, 3});
    Drag({7, 6}, {7, 7}); // copies aren't possible, because a level has only one rabbit
    EXPECT_EQ(NamesAt({3, 3}), "ground crate_stone");
    EXPECT_EQ(NamesAt({5, 3}), "ground crate_stone");
    // The refused copy becomes an ordinary move, although the key is still held.
    EXPECT_EQ(NamesAt({7, 6}), "ground");
    EXPECT_EQ(NamesAt({7, 7}), "ground rabbit");
}

// -- Rectangles of tiles

struct TilesTest : GestureTest {
    // Shift is let go before returning, so that the next Drag() moves the selected tiles instead
    // of selecting others.
    void Select(Coordinate from, Coordinate to) {
        view.shift = true;
        Drag(from, to);
        view.shift = false;
    }
};

TEST_F(TilesTest, CoveredTilesComeBackAndAllDragsAreOneStep) {
    Place("crate_stone", {2, 2}, "left");
    Place("key_metal", {5, 2}, "right");
    const std::string before = Definition().ToJson();
    // Selects a single tile, as both corners are included in the rectangle.
    Select({2, 2}, {2, 2});
    Drag({2, 2}, {5, 2});
    EXPECT_EQ(NamesAt({5, 2}), "ground crate_stone");
    Drag({5, 2}, {20, 2}); // beyond the edge of the grid
    EXPECT_EQ(NamesAt({5, 2}), "ground key_metal");
    // The crate is out of the level while its tile is outside the grid, but the selection keeps
    // it, and the next drag brings it back from (20, 2).
    EXPECT_FALSE(Definition().TileObjectWithId("left", false));
    Drag({20, 2}, {4, 2});
    EXPECT_EQ(NamesAt({4, 2}), "ground crate_stone");
    hand->PutBack();
    // One undo has to revert the three drags together.
    manager->Undo();
    EXPECT_EQ(Definition().ToJson(), before);
}

// Cancel() reverts only the current drag, not those before it.
TEST_F(TilesTest, CancellingADragKeepsEarlierOnes) {
    Select({7, 6}, {7, 8});
    Drag({7, 7}, {9, 7});
    gestures->Press(view.At({9, 7}, Mouse));
    BeginDrag({9, 7}, {3, 7});
    // Checked while the drag is still open: the level already shows the tiles at their new place,
    // so Cancel() has something to revert. The exit went from x 7 to 9 in the first drag and from
    // 9 to 3 in this one.
    ASSERT_EQ(NamesAt({3, 8}), "ground portal_ground");
    hand->Cancel();
    EXPECT_EQ(NamesAt({9, 8}), "ground portal_ground");
    EXPECT_EQ(NamesAt({3, 8}), "");
    EXPECT_EQ(UndoAll(), 1);
}

TEST_F(TilesTest, CopiesAreLinkedLikeTheirOriginals) {
    Place("hole", {1, 1}, "hole1");
    Place("hole", {2, 1}, "hole2");
    manager->Do(std::make_unique<LinkHolesOperation>("hole1", "hole2"));
    Place("ground", {1, 2}, "ground1");
    Place("ground", {2, 2}, "ground2");
    manager->Do(std::make_unique<ToggleLinkedGroundIdsOperation>(*Definition().TileObjectWithId("ground1", false),
                                                                 "ground2", PositionalMovement({0, 3})));
    ASSERT_EQ(Definition().LinkedGroundGroupById().Size(), 1u);
    const std::string before = Definition().ToJson();

    // The four tiles contain both holes and both linked grounds. The drag shifts their copies by
    // four cells, so hole2 at (2, 1) is copied to (6, 1).
    Select({1, 1}, {2, 2});
    view.command = true;
    Drag({1, 1}, {5, 1});
    view.command = false;
    hand->PutBack();
    EXPECT_EQ(NamesAt({1, 1}), "ground hole");
    EXPECT_EQ(NamesAt({6, 1}), "ground hole");
    // The copied holes are linked to each other and the copied grounds form a group of their own.
    // The originals keep their links, hence two pairs and two groups.
    EXPECT_TRUE(Definition().GetUnlinkedHoleObjects().empty());
    EXPECT_EQ(Definition().LinkedHoleIdPairs().size(), 2u);
    EXPECT_EQ(Definition().LinkedGroundGroupById().Size(), 2u);
    manager->Undo();
    EXPECT_EQ(Definition().ToJson(), before);
}

// A hole without a partner would keep the level from being saved.
TEST_F(TilesTest, AHoleIsErasedWithItsPartner) {
    int lost = 0;
    hand->onHoleLost.AddForever([&lost] { ++lost; });
    Place("hole", {1, 1}, "hole1");
    Place("hole", {5, 1}, "hole2");
    manager->Do(std::make_unique<LinkHolesOperation>("hole1", "hole2"));
    Place("crate_stone", {5, 3});
    Select({5, 3}, {5, 3});
    // Puts the crate's tile on top of hole2, which leaves hole1 without its partner.
    Drag({5, 3}, {5, 1});
    // This drag starts on hole1, outside the selected tile. In the end the hole is neither at (1,
    // 1) nor moved to (2, 2), and onHoleLost has fired once for the pair.
    Drag({1, 1}, {2, 2});
    EXPECT_EQ(lost, 1);
    EXPECT_EQ(NamesAt({1, 1}), "ground");
    EXPECT_EQ(NamesAt({2, 2}), "");
}

TEST_F(TilesTest, RequiredObjectsAreNotCopied) {
    Select({7, 6}, {7, 8});
    view.command = true;
    // The ground is copied five cells to the left without the rabbit. A required object is left
    // out of the copy and doesn't stop the rest.
    Drag({7, 7}, {2, 7});
    EXPECT_EQ(NamesAt({2, 6}), "ground");
    EXPECT_EQ(NamesAt({7, 6}), "ground rabbit");
}

// -- Stretching

struct StretchTest : GestureTest {
    // Takes exact places instead of cells, because the handles are at the corners of tiles: the
    // tile at (2, 2) reaches from (2, 2) to (3, 3).
    void DragCorner(Vector2 from, Vector2 to, int finger = Mouse) {
        gestures->Press(view.AtPlace(from, finger));
        Wait(LongPress);
        gestures->BeginDrag(view.AtPlace(from, finger));
        gestures->Drag(view.AtPlace(to, finger));
        gestures->Release(view.AtPlace(to, finger));
    }
};

TEST_F(StretchTest, CopiesFollowTheHandlesAndAreOneStep) {
    Place("crate_stone", {2, 2}, "model");
    const std::string before = Definition().ToJson();
    hand->DisplayTileStretcher("model");
    // The corner snaps to (5, 4), so the crates fill x 2 to 4 and y 2 to 3.
    DragCorner({3, 3}, {5.2f, 3.9f});
    EXPECT_EQ(NamesAt({4, 3}), "ground crate_stone");
    // Goes past the opposite side, but the area never gets smaller than the model's own tile, so
    // just the model is left.
    DragCorner({5, 4}, {2.5f, 1});
    EXPECT_EQ(Definition().ToJson(), before);
    // The lower corner stops at the edge of the grid, which gives crates from x 0 to 2.
    DragCorner({2, 2}, {-9, 2}, 1);
    EXPECT_EQ(NamesAt({0, 2}), "ground crate_stone");
    hand->RemoveTileStretcher();
    manager->Undo();
    EXPECT_EQ(Definition().ToJson(), before);
}

TEST_F(StretchTest, CopiesFollowChangesOfTheOriginal) {
    Place("turret_metal_arrow", {2, 2}, "model");
    hand->DisplayTileStretcher("model");
    DragCorner({3, 3}, {4, 3});
    ASSERT_EQ(NamesAt({3, 2}), "ground turret_metal_arrow");
    // Sets the angle and doesn't add to it: the model stands at 180 and has 90 afterwards. The
    // copy at (3, 2) must follow although the operation names only the model.
    manager->Do(std::make_unique<RotateOperation>(*Definition().TileObjectWithId("model", false), 90.f));
    EXPECT_EQ(Definition().TileAtCoordinate({3, 2})->objects.back()->StartRotation(), 90);
    // The first undo takes back the rotation and the second the stretching, which removes the
    // copy.
    manager->Undo();
    manager->Undo();
    EXPECT_EQ(NamesAt({3, 2}), "");
    EXPECT_EQ(Definition().TileObjectWithId("model", false)->StartRotation(), 180);
}

TEST_F(StretchTest, MovingGroundBecomesOneBlock) {
    Place("ground", {2, 2}, "model");
    manager->Do(std::make_unique<SetPositionalMovementOperation>(*Definition().TileObjectWithId("model", false),
                                                                 PositionalMovement({0, 4})));
    hand->DisplayTileStretcher("model");
    DragCorner({3, 3}, {5, 3});
    ASSERT_EQ(Definition().LinkedGroundGroupById().Size(), 1u);
    EXPECT_EQ(Definition().LinkedGroundGroupById().begin()->second.groundObjectIds.size(), 3u);
    // Now the block is one tile wide and its top tile is at y 11. The path of 4 is cut to 3, so
    // that this tile stops at y 14.
    DragCorner({5, 3}, {3, 12});
    EXPECT_EQ(Definition().GetLinkedGroundGroup("model")->positionalMovement->vector, Coordinate(0, 3))
        << "the path must end at the edge of the grid";
    const auto choose = [this](TileObjectOption option) {
        manager->Do(
            ObjectOptions::Choose(manager->GetEditedLevel(), *Definition().TileObjectWithId("model", false), option));
    };
    choose(TileObjectOption::ToggleMovement);
    EXPECT_TRUE(Definition().GetLinkedGroundGroup("model")->positionalMovement->StartsOff());
    choose(TileObjectOption::ToggleMovement);
    EXPECT_FALSE(Definition().GetLinkedGroundGroup("model")->positionalMovement->StartsOff());
    // With a single tile left, the group is dissolved and the path goes back to the object itself.
    DragCorner({3, 12}, {3, 3});
    EXPECT_TRUE(Definition().LinkedGroundGroupById().IsEmpty());
    EXPECT_TRUE(Definition().TileObjectWithId("model", false)->HasPositionalMovement());
}

} // namespace
} // namespace warren
