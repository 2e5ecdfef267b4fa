/*
 * Feeds made-up pointer positions, keys and stick values to the controls, frame by frame, and
 * checks what they make of them. The `TouchTest` cases need no level: they look at how a touch
 * becomes a tap, a long press or a drag. The `ControlsTest` cases run the controls of a real game
 * and judge them by the cell that the rabbit reaches, the zoom and the pan. Input is state that a
 * frame reads, so a test must set it first and then run at least one frame, or the change goes
 * unnoticed.
 */
#include "simulation/LevelFixture.h"

#include "engine/MainLoop.h"

#include <set>

namespace warren {
namespace {

constexpr float FrameTime = 1.0f / 60;

// Records what the controls recognize.
class ListeningControls final : public Controls {
public:
    // The recognized events in their order, each followed by a space, so that one comparison
    // checks both which events came and when.
    std::string heard;

protected:
    void PrimaryTouchDidBegin(const TouchInfo&) override { heard += "begin "; }
    void PrimaryTap(const TouchInfo& touch) override {
        heard += "tap ";
        // The base class has to run too, because a test listens to `onPrimaryTap`.
        Controls::PrimaryTap(touch);
    }
    void PrimaryLongPressBegin(const TouchInfo&) override { heard += "press "; }
    void PrimaryLongPressEnd(const TouchInfo&) override { heard += "press-end "; }
    void PrimaryDragDidBegin(const TouchInfo&) override { heard += "drag "; }
    void PrimaryDragDidEnd(const TouchInfo&) override { heard += "drag-end "; }
    void PrimaryTouchDidEnd(const TouchInfo&) override { heard += "end "; }

    void SecondaryTouchDidBegin(const TouchInfo&) override { heard += "begin2 "; }
    void SecondaryDragDidBegin(const TouchInfo&) override { heard += "drag2 "; }
    void SecondaryDragDidEnd(const TouchInfo&) override { heard += "drag-end2 "; }
    void SecondaryTouchDidEnd(const TouchInfo&) override { heard += "end2 "; }
};

// The order of the members matters: the loop and the controls both refer to the scene, so it must
// be initialized first.
struct TouchTest : testing::Test {
    Scene scene;
    MainLoop loop{scene};
    ListeningControls& controls = scene.Create("Controls").AddComponent<ListeningControls>();

    // The pointer jumps to the position before the first frame and then rests there for the
    // others.
    void Frames(Controls::Pointer& pointer, bool isDown, Vector2 position, int count = 1) {
        pointer = {isDown, position};
        while (count-- > 0)
            loop.RunFrame(FrameTime);
    }
};

TEST_F(TouchTest, ATouchIsATapALongPressOrADrag) {
    Controls::Pointer& pointer = controls.primaryPointer;
    std::vector<Vector2> taps;
    controls.onPrimaryTap.AddForever([&taps](Vector2 position) { taps.push_back(position); });
    // Lifts the finger, runs the frame that notices it, and returns the events since the last
    // call. The text is emptied, so each touch is compared on its own.
    const auto heard = [&] {
        Frames(pointer, false, {});
        return std::exchange(controls.heard, {});
    };

    Frames(pointer, true, {100, 100});
    Frames(pointer, true, {103, 103}); // 4.2 pixels away, which is too little for a drag
    EXPECT_EQ(heard(), "begin tap end ");
    // The tap is reported where the finger was last down, not at the zero position that comes with
    // the release.
    EXPECT_EQ(taps, (std::vector<Vector2>{{103, 103}}));

    // 40 frames are two thirds of a second, which is long enough for a long press. Lifting the
    // finger then no longer counts as a tap.
    Frames(pointer, true, {100, 100}, 40);
    EXPECT_EQ(heard(), "begin press press-end end ");

    Frames(pointer, true, {100, 100});
    // This is a way of 3 and 4 pixels, so 5 in total, which is enough for a drag. The finger then
    // rests for a second, but a touch that has become a drag doesn't turn into a long press.
    Frames(pointer, true, {103, 104}, 60);
    EXPECT_EQ(heard(), "begin drag drag-end end ");

    // The other way round, a long press may still become a drag. Both then end with the release,
    // the press first.
    Frames(pointer, true, {100, 100}, 40);
    Frames(pointer, true, {120, 100});
    EXPECT_EQ(heard(), "begin press drag press-end drag-end end ");
    EXPECT_EQ(taps.size(), 1u);
}

TEST_F(TouchTest, TheSecondPointerDragsButDoesNotTap) {
    // The same 40 frames would be a long press for the first pointer. Here they give just a begin
    // and an end.
    Frames(controls.secondaryPointer, true, {0, 0}, 40);
    Frames(controls.secondaryPointer, false, {});
    Frames(controls.secondaryPointer, true, {0, 0});
    Frames(controls.secondaryPointer, true, {0, 9});
    Frames(controls.secondaryPointer, false, {});
    EXPECT_EQ(controls.heard, "begin2 end2 begin2 drag2 drag-end2 end2 ");
}

TEST_F(TouchTest, ADragIsMeasuredInWorldUnits) {
    const TouchInfo& touch = controls.primaryTouchInfo;
    Frames(controls.primaryPointer, true, {0, 0});
    Frames(controls.primaryPointer, true, {100, 0});
    Frames(controls.primaryPointer, true, {200, 50});
    // The last frame moved the pointer by 100 and 50 pixels, so 200 pixels are one unit here. The
    // total counts from the start of the touch: 200 and 50 pixels make 1 and 0.25.
    EXPECT_EQ(touch.dragFrameTranslation, (Vector2{0.5f, 0.25f}));
    EXPECT_EQ(touch.dragTotalTranslation, (Vector2{1, 0.25f}));
    EXPECT_EQ(touch.touchFrames, 3);
    // The first frame of a touch counts as a frame but adds no time, so three frames have lasted
    // two frame times.
    EXPECT_FLOAT_EQ(touch.touchTime, 2 * FrameTime);
}

// The loop runs the scene that belongs to the game, so a frame moves the controls and the level
// together. The members rely on `game`, which exists by then because the base class is constructed
// first.
struct ControlsTest : LevelFixture {
    MainLoop loop{game.Manager().GetScene()};
    GameplayControls& controls = game.Controls();
    GameplayActionSet& actions = controls.actionSet;

    void Frames(int count = 1) {
        while (count-- > 0)
            loop.RunFrame(FrameTime);
    }

    // Moves the finger to the next position in each frame, and leaves it on the screen.
    void Touch(const std::vector<Vector2>& positions) {
        for (const Vector2 position : positions) {
            controls.primaryPointer = {true, position};
            Frames();
        }
    }

    void Release() {
        // The position stays as it was, so that lifting the finger adds no movement to the swipe.
        controls.primaryPointer.isDown = false;
        Frames();
    }

    void Press(PlayerAction& action) {
        action.isDown = true;
        Frames();
        // No frame follows here, so the controls see the release in the next frame that the test
        // runs. Pressing the same key twice needs a frame in between.
        action.isDown = false;
    }

    // Waits until the rabbit has spawned or has finished its move.
    void Settle() { Frames(80); }

    // Makes the rabbit pick up the item to its left, and then run into the thing to its right. Returns when `frames`
    // frames have passed since the last key press.
    void RunIntoThing(int frames) {
        Settle();
        Press(actions.moveLeft);
        Settle();
        Press(actions.moveRight);
        Settle();
        Press(actions.moveRight);
        // `Press` has already run one of the frames. With `frames` = 1, no further frame follows.
        Frames(frames - 1);
    }
};

TEST_F(ControlsTest, ALevelIsWonWithSwipes) {
    Build({"..E", //
           "R.."});
    Settle();
    // The round begins with the first move, so the clock must not run while the player is still
    // looking at the level.
    EXPECT_FALSE(game.Manager().IsRoundActive());
    const float timeBefore = game.Manager().gameState->roundResult.time;
    // The swipes lead from (0, 0) over (1, 0) and (1, 1) to the exit at (2, 1). A positive y
    // points up.
    for (const Vector2 step : {Vector2{20, 0}, Vector2{0, 20}, Vector2{20, 0}}) {
        EXPECT_EQ(Result(), EndResult::None);
        Touch({{300, 300}, Vector2{300, 300} + step, Vector2{300, 300} + step * 2});
        Release();
        Settle();
    }
    EXPECT_EQ(Result(), EndResult::Win);

    const float time = game.Manager().gameState->roundResult.time;
    // The waits after the first two swipes, 80 frames each, lie within the round, so at least 2.67
    // seconds must have been added. After the win, the time must stand still.
    EXPECT_GT(time, timeBefore + 2 * 80 * FrameTime);
    Settle();
    EXPECT_EQ(game.Manager().gameState->roundResult.time, time);
}

TEST_F(ControlsTest, AFingerThatStaysDownMovesOnce) {
    Build({"R...."});
    Settle();
    Touch({{0, 0}, {20, 0}, {40, 0}, {60, 0}});
    Settle();
    // The finger goes on in the same touch, and even pauses first, but it has used up its move. A
    // new swipe needs a release.
    Touch({{80, 0}, {100, 0}, {120, 0}});
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 0}));
    Release();
    Touch({{0, 0}, {20, 0}, {40, 0}});
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 0}));
}

// The rabbit stands in the middle, so its cell shows the direction of the swipe.
TEST_F(ControlsTest, ASwipeMovesTheRabbitInItsDirection) {
    struct Case {
        const char* name;
        std::vector<Vector2> positions;
        Coordinate cell;
        float dotsPerInch = 400; // on such a screen, a swipe must be at least 22 pixels long
    };
    // The rabbit starts in cell (1, 1). The slanting swipe is 18 pixels long while it is straight
    // and reaches the needed length at (12, 30), where it still goes up more than sideways. The 21
    // pixels are 0.0525 inches at 400 dots per inch, which is too short, but 0.07 inches at 300.
    // With 0 dots per inch, 9 pixels are enough.
    const Case cases[] = {
        {"straight", {{0, 0}, {0, -30}, {0, -60}}, {1, 0}},
        {"a flick between two frames", {{0, 0}, {-60, 0}}, {0, 1}},
        {"slanting at its end", {{0, 0}, {0, 6}, {0, 12}, {0, 18}, {1, 20}, {12, 30}, {18, 38}}, {1, 2}},
        {"slow", {{0, 0}, {5, 0}, {10, 0}, {15, 0}, {20, 0}, {23, 0}}, {2, 1}},
        {"too short", {{0, 0}, {10, 0}, {21, 0}}, {1, 1}},
        {"long enough on a coarser screen", {{0, 0}, {10, 0}, {21, 0}}, {2, 1}, 300},
        {"back where it began, on a screen of unknown size", {{0, 0}, {9, 0}, {0, 0}, {9, 0}}, {2, 1}, 0},
    };
    for (const Case& swipe : cases) {
        SCOPED_TRACE(swipe.name);
        Build({"...", ".R.", "..."});
        Settle();
        // The controls are shared by all cases, so the value has to be set each time, or the one
        // of the previous case would remain.
        controls.screenDotsPerInch = swipe.dotsPerInch;
        Touch(swipe.positions);
        Release();
        Settle();
        EXPECT_EQ(CellOf("R"), swipe.cell);
    }
}

TEST_F(ControlsTest, AKeyMovesOnceWhenItGoesDown) {
    Build({"...", ".R.", "..."});
    Settle();
    actions.moveRight.isDown = true;
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 1}));
    actions.moveRight.isDown = false;
    // The release of the first key and the press of the second reach the controls in the same
    // frame.
    Press(actions.moveUp);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 2}));

    // A key pressed while the actions are disabled is dropped and not kept for later: the rabbit
    // stays where it is after they are enabled again. The same holds for `controllerEnabled`,
    // which stays off during the wait.
    actions.isEnabled = false;
    Press(actions.moveLeft);
    actions.isEnabled = true;
    Settle();
    controls.controllerEnabled = false;
    Press(actions.moveLeft);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 2}));
}

// Tries different obstacles, and different times between the collision and the next key.
TEST_F(ControlsTest, NoKeyPressIsLostAfterACollision) {
    struct Case {
        const char* thing;
        Coordinate cell; // where the rabbit must be after moving right and then up
        Coordinate cellStraightOn;
    };
    // The rabbit runs from cell (2, 1) to the right. It enters the cell of the gold, and that of
    // the crate, which it pushes ahead, so it continues from (3, 1). The tree and the lever throw
    // it back to (2, 1), where another move to the right changes nothing.
    const Case cases[] = {
        {"gold", {3, 2}, {4, 1}},
        {"crate_wood", {3, 2}, {4, 1}},
        {"tree", {2, 2}, {2, 1}},
        {"lever_metal", {2, 2}, {2, 1}},
    };
    for (const Case& test : cases) {
        // All these times are shorter than the 80 frames of `Settle`, so the next key may come
        // while the rabbit is still moving or bouncing back.
        for (const int frames : {4, 5, 8, 12, 20, 30}) {
            for (const bool goesOn : {false, true}) {
                SCOPED_TRACE(std::string(test.thing) + " after " + std::to_string(frames) + " frames");
                Build({".......", ".kRx...", "......."}, {{'k', "key_metal"}, {'x', test.thing}});
                RunIntoThing(frames);
                Press(goesOn ? actions.moveRight : actions.moveUp);
                Settle();
                EXPECT_EQ(CellOf("R"), goesOn ? test.cellStraightOn : test.cell);
            }
        }
    }
}

TEST_F(ControlsTest, KeyPressesAreNeverCarriedOutLater) {
    Build({"kRx."}, {{'k', "key_metal"}, {'x', "lock_metal"}});
    RunIntoThing(1);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 0}))
        << "the key press that opens the lock must not also move the rabbit into it";

    Build({"Riii..", "......"}, {{'i', "ground_ice"}});
    Settle();
    Press(actions.moveRight);
    // After 35 frames the rabbit is still on the ice. It comes to rest in cell 4, the first one
    // without ice, and would end in (4, 0) if the key were remembered until then.
    Frames(35);
    Press(actions.moveDown);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{4, 1})) << "a key press must have no effect while the rabbit slides";
}

TEST_F(ControlsTest, TheMoveButtonFollowsTheStickOrTheRabbitsDirection) {
    Build({"...", ".R.", "..."});
    Settle();
    actions.leftStick = {-0.9f, 0.2f};
    Press(actions.moveInDirection);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{0, 1}));

    actions.leftStick = {0, -0.9f};
    // The stick points down for one frame, which sets the direction. The tilt of 0.3 is too weak
    // to replace it, so the button moves the rabbit down and not to the right.
    Frames();
    actions.leftStick = {0.3f, 0}; // tilted slightly by a resting thumb
    Press(actions.moveInDirection);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{0, 0}));
}

TEST_F(ControlsTest, TheRabbitDoesNotMoveWhileZoomedOut) {
    Build({"R.."});
    Settle();
    actions.zoomOut.isDown = true;
    Frames();
    EXPECT_TRUE(controls.IsZooming());
    Press(actions.moveRight);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{0, 0}));

    actions.zoomOut.isDown = false;
    Frames(20); // waits, to show that the move isn't made later
    EXPECT_FALSE(controls.IsZooming());
    EXPECT_EQ(CellOf("R"), (Coordinate{0, 0}));
    Press(actions.moveRight);
    Settle();
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 0}));
}

TEST_F(ControlsTest, DraggingMovesTheViewWhileZoomedOut) {
    Build({"R......."});
    Settle();
    controls.isTouchScreen = true;
    // Without zoom, this drag is an ordinary swipe: the view stays, and the rabbit moves. Its new
    // cell is therefore read after the release.
    Touch({{400, 300}, {500, 300}});
    EXPECT_EQ(controls.CurrentPanTranslation(), Vector2());
    Release();
    Settle();
    const Coordinate cell = CellOf("R");

    // Holding the finger still for 40 frames is a long press, which zooms out. From then on, the
    // same touch drags the view: the finger goes left, so the view moves right.
    controls.primaryPointer = {true, {500, 300}};
    Frames(40);
    Touch({{450, 300}, {340, 300}});
    EXPECT_FLOAT_EQ(controls.CurrentPanTranslation().x, 1);
    Touch({{-3000, 300}});
    EXPECT_EQ(controls.CurrentPanTranslation(), Vector2(4, 0)) << "the view must stay within the level";
    Release();
    // Lifting the finger ends the zoom and takes the view back. The long drag must not count as a
    // swipe either, so the cell is compared at the end.
    EXPECT_EQ(controls.CurrentPanTranslation(), Vector2());
    Settle();
    EXPECT_EQ(CellOf("R"), cell);
}

TEST_F(ControlsTest, ALongPressZoomsOnlyOnTouchScreens) {
    Build({"R.."});
    Settle();
    for (const bool isTouchScreen : {false, true}) {
        controls.isTouchScreen = isTouchScreen;
        controls.primaryPointer = {true, {50, 50}};
        Frames(40);
        EXPECT_EQ(controls.IsZooming(), isTouchScreen);
        Release();
        EXPECT_FALSE(controls.IsZooming());

        // A second finger zooms at once, without the wait that a single finger needs.
        controls.secondaryPointer.isDown = true;
        Frames();
        EXPECT_EQ(controls.IsZooming(), isTouchScreen);
        controls.secondaryPointer.isDown = false;
        Frames();
        EXPECT_FALSE(controls.IsZooming());
    }
}

TEST(GameplayActionSetTest, NoKeyIsBoundToTwoActions) {
    GameplayActionSet actions;
    std::set<Binding> bindings;
    for (const PlayerAction* action : actions.All()) {
        // `insert` reports false if the set already holds the binding, so this also finds a key
        // that is listed twice for one action.
        for (const Binding& binding : action->bindings)
            EXPECT_TRUE(bindings.insert(binding).second) << action->name;
    }
}

} // namespace
} // namespace warren
