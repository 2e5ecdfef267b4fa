/*
 * Pushes synthetic system events into SDL's queue and checks which cell the rabbit ends on, or
 * what the controls report. Each frame drains the queue into the device state, turns that state
 * into controls and then runs the game, in that order. Events pushed between two calls of Frames
 * therefore arrive together in one frame, and the tests use this to decide what a single frame
 * sees. Device state lasts from frame to frame, so a key or finger counts as down until its
 * release is pushed.
 */
#include "play/GameplayInput.h"
#include "simulation/LevelFixture.h"

#include "engine/MainLoop.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <SDL2/SDL.h>

namespace warren {
namespace {

// Tests the whole way of an input: from a system event over the devices and the controls to a step of the rabbit.
struct GameplayInputTest : LevelFixture {
    MainLoop loop{game.Manager().GetScene()};
    InputDevices devices;
    GameplayInput input;

    GameplayInputTest() {
        // Fixed measures, so that nothing computed from them depends on the machine that runs the
        // tests.
        devices.screen = {.width = 800, .height = 600, .pixelsPerPoint = 2, .dotsPerInch = 100};
        // The rabbit starts at {1, 1} with ground on all sides. The last string is the row y = 0,
        // so north is a larger y.
        Build({"...", ".R.", "..."});
        Frames(80);
    }

    // Takes in all waiting events before the controls are read, so a press and its release can
    // share a frame. The default of 80 frames used by many tests lasts 80 / 60, or about 1.3
    // seconds.
    void Frames(int count = 1, float seconds = 1.0f / 60) {
        while (count-- > 0) {
            devices.BeginFrame();
            SDL_Event event;
            while (SDL_PollEvent(&event))
                devices.Handle(event);
            input.Read(devices, game.Controls());
            loop.RunFrame(seconds);
        }
    }

    static void Key(SDL_Scancode key, bool isDown) {
        SDL_Event event;
        SDL_zero(event);
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.scancode = key;
        SDL_PushEvent(&event);
    }

    // SDL gives finger positions as fractions of the touch surface, with y growing downwards. A
    // falling y is thus a swipe to the north, where the level's own y grows.
    static void Finger(Uint32 type, int id, float x, float y) {
        SDL_Event event;
        SDL_zero(event);
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        SDL_PushEvent(&event);
    }

    // Unlike a finger, the mouse is placed in window coordinates. The zeroed device id marks a
    // real mouse, not one that SDL emulates from touches.
    static void MouseButton(bool isDown, int x, int y) {
        SDL_Event event;
        SDL_zero(event);
        event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }

    // The mask of held buttons stays zero even during a drag. That a button is down is told only
    // by the event from MouseButton.
    static void MouseMove(int x, int y) {
        SDL_Event event;
        SDL_zero(event);
        event.type = SDL_MOUSEMOTION;
        event.motion.x = x;
        event.motion.y = y;
        SDL_PushEvent(&event);
    }
};

TEST_F(GameplayInputTest, AKeyTappedWithinOneFrameMovesTheRabbit) {
    Key(SDL_SCANCODE_W, true);
    // The release is queued before any frame runs. By the time the controls are read, the key is
    // already up, yet the tap must still count as one step.
    Key(SDL_SCANCODE_W, false);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 2}));
    // This key is never released. The rabbit must stop at the west edge of the level even though
    // the key stays down for 160 frames.
    Key(SDL_SCANCODE_LEFT, true);
    Frames(160);
    EXPECT_EQ(CellOf("R"), (Coordinate{0, 2}));
}

TEST_F(GameplayInputTest, VerticalSwipesWorkWithMouseAndFinger) {
    MouseButton(true, 100, 200);
    Frames();
    MouseMove(100, 180);
    Frames();
    // The release has a position of its own, beyond the last motion: y goes from 200 over 180 to
    // 160.
    MouseButton(false, 100, 160);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 2}));
    EXPECT_FALSE(game.Controls().isTouchScreen);

    Finger(SDL_FINGERDOWN, 7, 0.5f, 0.5f);
    Frames();
    // Downwards this time, from 0.5 to 0.7, which takes the rabbit back south. The touch also has
    // to switch isTouchScreen on, which the mouse left off.
    Finger(SDL_FINGERMOTION, 7, 0.5f, 0.6f);
    Frames();
    Finger(SDL_FINGERUP, 7, 0.5f, 0.7f);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 1}));
    EXPECT_TRUE(game.Controls().isTouchScreen);
}

// At ten frames per second, a quick swipe happens within one frame or between two.
TEST_F(GameplayInputTest, AQuickSwipeWorksAtALowFrameRate) {
    constexpr int Steps = 9;
    Coordinate place = {1, 1};
    // Tries each place for the frame boundary. With 0, only the touch falls into the first frame;
    // with 9, the whole swipe does. Even rounds swipe up and odd ones down, so the rabbit
    // alternates between {1, 2} and {1, 1}.
    for (int frameAfter = 0; frameAfter <= Steps; ++frameAfter) {
        const bool isUp = frameAfter % 2 == 0;
        for (int step = 0; step <= Steps; ++step) {
            const float way = 0.1f * static_cast<float>(step) / Steps;
            Finger(step == 0       ? SDL_FINGERDOWN
                   : step == Steps ? SDL_FINGERUP
                                   : SDL_FINGERMOTION,
                   3, 0.5f, isUp ? 0.6f - way : 0.5f + way);
            if (step == frameAfter)
                Frames(1, 0.1f);
        }
        Frames(20, 0.1f);
        place.y += isUp ? 1 : -1;
        EXPECT_EQ(CellOf("R"), place) << "frame after step " << frameAfter;
        // Goes on from the actual cell, so that one failed round doesn't make the following ones
        // fail too.
        place = CellOf("R");
    }
}

TEST_F(GameplayInputTest, ChangingFingersIsNotASwipe) {
    Finger(SDL_FINGERDOWN, 1, 0.1f, 0.5f);
    Frames(2);
    // One finger lifts and another lands in the same frame. If their positions were joined
    // regardless of the id, x would jump from 0.1 to 0.9 and look like a swipe to the east.
    Finger(SDL_FINGERUP, 1, 0.1f, 0.5f);
    Finger(SDL_FINGERDOWN, 2, 0.9f, 0.5f);
    Frames(10);
    Finger(SDL_FINGERUP, 2, 0.9f, 0.5f);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 1}));
}

TEST_F(GameplayInputTest, EachOfTwoThumbsMovesTheRabbitOnce) {
    // Moves a thumb away from {0, 0.5} in three equal parts, one per frame. With x = 0.05 it ends
    // at 0.15.
    const auto stroke = [this](int thumb, float x, float y) {
        for (int step = 1; step <= 3; ++step) {
            Finger(SDL_FINGERMOTION, thumb, x * static_cast<float>(step), 0.5f + y * static_cast<float>(step));
            Frames();
        }
    };
    Finger(SDL_FINGERDOWN, 1, 0, 0.5f);
    Frames();
    stroke(1, 0.05f, 0);
    // The first thumb still rests on the screen after its swipe to the east. A second touch that
    // comes this late must begin its own swipe and not a zoom.
    Finger(SDL_FINGERDOWN, 2, 0, 0.5f);
    Frames(10);
    EXPECT_FALSE(game.Controls().IsZooming());
    stroke(2, 0, -0.05f);
    Finger(SDL_FINGERUP, 2, 0, 0.35f); // the first thumb still touches the screen
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 2}));
    // The first thumb already had its step, so lifting it must not cause another one.
    Finger(SDL_FINGERUP, 1, 0.15f, 0.5f);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 2}));
    Finger(SDL_FINGERDOWN, 1, 0, 0.5f);
    Frames();
    stroke(1, 0, 0.05f);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 1}));
}

TEST_F(GameplayInputTest, LiftingTwoFingersAfterAZoomDoesNotMoveTheRabbit) {
    Finger(SDL_FINGERDOWN, 1, 0.4f, 0.5f);
    // Both fingers land in the same frame, which starts a zoom, in contrast to the two thumbs
    // above.
    Finger(SDL_FINGERDOWN, 2, 0.6f, 0.5f);
    Frames(20);
    EXPECT_TRUE(game.Controls().IsZooming());
    Finger(SDL_FINGERMOTION, 1, 0.4f, 0.2f);
    Frames(20);
    Finger(SDL_FINGERUP, 2, 0.6f, 0.5f);
    Frames(3);
    // The remaining finger took part in the zoom. Its further way up, from 0.2 to 0.1, must not
    // turn into a swipe when it lifts.
    Finger(SDL_FINGERMOTION, 1, 0.4f, 0.1f);
    Frames(3);
    Finger(SDL_FINGERUP, 1, 0.4f, 0.1f);
    Frames(80);
    EXPECT_FALSE(game.Controls().IsZooming());
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 1}));
}

TEST_F(GameplayInputTest, AControllerCanBeConnectedWhilePlaying) {
    // This is a device index, which SDL_JoystickDetachVirtual needs at the end. The joystick
    // itself is found by its instance id, which is a different number.
    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    // The device state learns of the new controller from an event, so a frame has to run first.
    Frames();
    ASSERT_TRUE(devices.ActiveController());
    SDL_Joystick* joystick = SDL_JoystickFromInstanceID(devices.ActiveController()->id);

    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_DPAD_RIGHT, 1);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 1}));
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_DPAD_RIGHT, 0);

    // The lowest value of the vertical axis means fully up, so button A moves the rabbit north.
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_A, 1);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 2}));

    // Tilting the stick only turns the rabbit. The button then moves it in that direction.
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_A, 0);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, 0);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX, -32768);
    Frames(20);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX, 0);
    Frames(20);
    EXPECT_EQ(CellOf("R"), (Coordinate{2, 2}));
    // The turn is visible in the animation only. The movement component still faces north, the
    // direction of the last step.
    EXPECT_EQ(Entity("R")->skeletonAnimationComponent->direction, Direction::West);
    EXPECT_EQ(Entity("R")->movementComponent->FacingDirection(), Direction::North)
        << "replays don't record this turn, so it must not affect the simulation";
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_A, 1);
    Frames(80);
    EXPECT_EQ(CellOf("R"), (Coordinate{1, 2}));

    // Button A is still held at this moment. Losing the controller has to act as a release, or the
    // rabbit would keep moving.
    SDL_JoystickDetachVirtual(index);
    Frames();
    EXPECT_FALSE(devices.ActiveController());
    EXPECT_FALSE(game.Controls().actionSet.moveInDirection.isDown);
}

} // namespace
} // namespace warren
