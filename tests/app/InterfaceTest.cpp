// Menus over a running level, controlled by window events.

#include "GraphicsDriver.h"
#include "InProject.h"
#include "PushedEvents.h"

#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/levels/LevelFilePlay.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Button.h"
#include "ui/Label.h"
#include "ui/RigPicture.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/ActivityView.h"
#include "ui/panels/ModalDisplayer.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

// Runs a real level below an interface in an offscreen window, and feeds both with pushed window
// events, frame by frame. `SetUp` opens the program first, since the interface and the level are
// opened on it; the members are destroyed in reverse order, so the program goes last. Keys and
// clicks are pushed as press and release with frames in between, and `HasRoundBegun` tells whether
// a key got through to the level.
struct InterfaceTest : testing::Test {
    std::unique_ptr<Program> program;
    std::unique_ptr<Interface> interface;
    std::unique_ptr<LevelFilePlay> play;

    void SetUp() override {
        auto opened = Program::Open({.title = "Test", .width = 320, .height = 180, .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        KeepGraphicsDriverLoaded();
        auto over = Interface::Open(*program);
        ASSERT_TRUE(over) << over.Error();
        interface = std::move(*over);
        auto begun = LevelFilePlay::Open(*program, {InProject("content/levels/01_hop_to_it.json")});
        ASSERT_TRUE(begun) << begun.Error();
        play = std::move(*begun);
        RunTicks(40);
    }

    void RunTicks(int count) {
        for (int i = 0; i < count; ++i)
            ASSERT_TRUE(program->RunFrame(MainLoop::FixedDelta));
    }

    void PressKey(SDL_Scancode key) {
        for (const bool isDown : {true, false}) {
            PushKey(key, isDown);
            RunTicks(2);
        }
    }

    // Finds the pixel in the middle of the component. The canvas measures y from its bottom and
    // the mouse from the top, so y is flipped: with a canvas 180 units high, 2 pixels per unit and
    // a rect at y 20 with height 40, the click lands at (180 - 20 - 20) * 2 = 280.
    void Click(const Component& component) {
        const Canvas& canvas = *component.GetComponent<Element>()->GetCanvas();
        const Rect rect = component.GetComponent<Element>()->RectOnCanvas();
        const float x = (rect.x + rect.width / 2) * canvas.PixelsPerUnit();
        const float y = (canvas.Root().Size().y - rect.y - rect.height / 2) * canvas.PixelsPerUnit();
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            PushMouse(type, {x, y});
            RunTicks(2);
        }
    }

    // The first move starts the round.
    bool HasRoundBegun() const { return play->Game().Manager().IsRoundActive(); }
};

TEST_F(InterfaceTest, BusyIndicatorIsAnimated) {
    Canvas& canvas = interface->OpenCanvas();
    ActivityView::Guard busy = ActivityView::DisplayOverAll(canvas);
    const auto figures = canvas.Owner().GetComponentsInChildren<RigPicture>();
    ASSERT_EQ(figures.size(), 1);
    RunTicks(20); // fades in completely, so that fading out takes more than a tick
    EXPECT_TRUE(figures.front()->IsPlaying());
    busy.End();
    // A single tick is too short for the fade, so this catches a figure that keeps playing until
    // it has vanished.
    RunTicks(1);
    EXPECT_FALSE(figures.front()->IsPlaying());
}

TEST_F(InterfaceTest, ModalBlocksInputOfTheLevelUntilItHasClosed) {
    ModalDisplayer& modals = *interface->OpenCanvas().Make("modal_displayer").GetComponent<ModalDisplayer>();
    int pressed = 0;
    for (const bool isClicked : {false, true}) {
        Modal& modal = modals.Create("modal");
        modal.HeaderText().SetText("Wait!");
        // Each pass creates a new modal with its own handler, so one press per pass gives 2 in the
        // end, once by the return key and once by mouse.
        modal.onActionButtonPressed.AddForever([&] { ++pressed; });
        modals.DisplayModal(modal);
        RunTicks(10);
        // This key would begin the round if it reached the level. The same key does so after the
        // loop, which proves that the modal was what held it back.
        PressKey(SDL_SCANCODE_RIGHT);
        EXPECT_FALSE(HasRoundBegun());
        if (isClicked)
            Click(modal.ActionButton());
        else
            PressKey(SDL_SCANCODE_RETURN);
        modals.DismissModal();
        RunTicks(10);
    }
    EXPECT_EQ(pressed, 2);
    PressKey(SDL_SCANCODE_RIGHT);
    EXPECT_TRUE(HasRoundBegun());
}

} // namespace
} // namespace warren
