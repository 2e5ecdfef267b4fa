// Which listener gets a key if several want it.

#include "AppFixture.h"

#include "app/menu/items/NumberKeys.h"
#include "app/modals/ReportBugModal.h"
#include "core/Ancestors.h"
#include "shell/levels/KeyBindings.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/TextField.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/pullout/PulloutPage.h"

#include <SDL2/SDL.h>
#include <array>

namespace warren {
namespace {

// Checks who hears a key when a level, a menu, messages and text fields compete for it. `Open`
// starts the game and waits until the level can be played; the tests then open further listeners
// over it and press keys. Whether a round has begun tells if a move reached the level, and
// counters or strings in handlers tell what the others heard. `Type` sends text without a key
// press, so tests that imitate a keyboard send both.
struct KeysTest : AppTest {
    PulloutMenuScene* scene = nullptr;

    void Open() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        scene = PlayScene();
        RunTicks(30);
    }
    void Type(const char* text) {
        SDL_Event event = EventOf(SDL_TEXTINPUT);
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
        RunTicks(2);
    }
};

struct BesideActionSet {
    PlayerAction act{"Act", {Key::B}};
    std::array<PlayerAction*, 1> All() { return {&act}; }
};

// Gets its keys on the same layer as the level, like the buttons of a lobby.
struct BesideListener final : KeyListener<BesideActionSet> {
    // Shows whether the action still gets its key: it stays at 1 after B has been assigned to a
    // move.
    int heard = 0;

    void OnCreate() override { keyListenerLayer = KeyListenerLayer::Base; }
    void UpdateActions(BesideActionSet& actions) override { heard += TakePress(actions.act); }
};

TEST_F(KeysTest, KeyAssignedToAMoveHasNoOtherEffect) {
    Open();
    const auto& beside = scene->GetScene().Create("beside").AddComponent<BesideListener>();
    PressKey(SDL_SCANCODE_B);
    EXPECT_EQ(beside.heard, 1);
    // Skip moves to V, but then Move Left takes V as well and later goes on to K. Skip must end on
    // N and not on A, the key that Move Left gave up.
    KeyBindings::Choose("Skip", Key::V);
    KeyBindings::Choose("Move Left", Key::V);
    KeyBindings::Choose("Move Left", Key::K);
    KeyBindings::Choose("Move Right", Key::B);
    EXPECT_EQ(KeyBindings::Of("Skip"), Key::N)
        << "Skip must not get A, or players who still move with A would leave the level";
    EXPECT_EQ(KeyBindings::Of("Enter Realm"), Key::M);
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(15);
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(15);
    // A and D moved the player before the change. The first move would start the round, so an idle
    // round shows that they no longer do.
    for (const SDL_Scancode former : {SDL_SCANCODE_A, SDL_SCANCODE_D})
        PressKey(former);
    EXPECT_FALSE(PlayScene()->Manager().IsRoundActive());
    PressKey(SDL_SCANCODE_B);
    EXPECT_TRUE(PlayScene()->Manager().IsRoundActive());
    EXPECT_EQ(beside.heard, 1);
}

TEST_F(KeysTest, KeysPressedWhileTheMenuClosesReachTheLevel) {
    Open();
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(15);
    PressKey(SDL_SCANCODE_ESCAPE);
    // There is no wait after the second escape, so the menu is still closing when D arrives.
    PressKey(SDL_SCANCODE_D);
    EXPECT_TRUE(PlayScene()->Manager().IsRoundActive());
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(scene->IsPulloutMenuDisplayed());
    RunTicks(15);
    EXPECT_TRUE(app->GetInterface().Keys().IsActive(KeyListenerLayer::PulloutMenu))
        << "the reopened menu must get the keys again";
}

// An error message appears while a modal is open, and disappears before or after the modal is closed.
TEST_F(KeysTest, SystemMessageAndModalReturnTheKeysToEachOther) {
    Open();
    ModalDisplayer& system = app->Modals().Displayer();
    // With both open, the message gets the first press. If the message goes first, the second
    // press falls to the modal, giving "message modal "; if the modal below goes first, the
    // message keeps the keys, giving "message message ".
    for (const bool isMessageFirst : {true, false}) {
        std::string pressed;
        const auto open = [&](ModalDisplayer& displayer, const char* name) {
            Modal& modal = displayer.Create("modal");
            modal.onActionButtonPressed.AddForever([&pressed, name] { pressed += name; });
            displayer.DisplayModal(modal);
            RunTicks(10);
        };
        open(scene->Modals(), "modal ");
        open(system, "message ");
        PressKey(SDL_SCANCODE_SPACE);
        (isMessageFirst ? system : scene->Modals()).DismissModal();
        RunTicks(10);
        PressKey(SDL_SCANCODE_SPACE);
        EXPECT_EQ(pressed, isMessageFirst ? "message modal " : "message message ");
        (isMessageFirst ? scene->Modals() : system).DismissModal();
        RunTicks(10);
        // With both gone, the keys must be back with the level, whichever was closed first.
        EXPECT_EQ(interface->Keys().CurrentActiveLayer(), KeyListenerLayer::Base);
    }
}

TEST_F(KeysTest, MessageOverATextFieldGetsTheKeys) {
    Open();
    ReportBugModal::Display(scene->Modals());
    RunTicks(20);
    const auto& report = Child<TextField>(*scene->Modals().DisplayedModal(), "description_field");
    // The field takes the selection when the modal opens, so it would receive the text below if
    // the message didn't.
    ASSERT_TRUE(report.IsSelected());
    Modal& message = app->Modals().Displayer().Create("modal");
    int presses = 0;
    message.onActionButtonPressed.AddForever([&presses] { ++presses; });
    app->Modals().Displayer().DisplayModal(message);
    RunTicks(10);
    // A keyboard sends a space both as text and as a key. The key must press the button once, and
    // the text must be dropped: the field holds just "!" at the end.
    Type(" ");
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_EQ(presses, 1);
    app->Modals().Displayer().DismissModal();
    RunTicks(10);
    Type("!");
    EXPECT_EQ(report.Text(), "!");
}

TEST_F(KeysTest, EscapeLeavesTheTextFieldFirst) {
    Open();
    scene->DisplayPulloutMenu(PulloutPageData::Find("search_page"));
    RunTicks(20);
    auto* field = scene->GetScene().Find<TextField>();
    ASSERT_TRUE(field);
    field->Focus();
    RunTicks(3);
    Type("tom");
    // The first escape only leaves the field and the second closes the menu, so a player who is
    // typing doesn't lose the page.
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(20);
    EXPECT_TRUE(scene->IsPulloutMenuDisplayed());
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(20);
    EXPECT_FALSE(scene->IsPulloutMenuDisplayed());

    // The second pass depends on the first: what was typed there must be found again in a newly
    // displayed report, although that one was closed with escape.
    for (const std::string before : {"", "It fell off"}) {
        ReportBugModal::Display(scene->Modals());
        RunTicks(20);
        ASSERT_TRUE(scene->Modals().DisplayedModal());
        auto& report = Child<TextField>(*scene->Modals().DisplayedModal(), "description_field");
        EXPECT_EQ(report.Text(), before);
        if (before.empty())
            Type("It fell off");
        PressKey(SDL_SCANCODE_ESCAPE);
        EXPECT_TRUE(scene->Modals().DisplayedModal());
        PressKey(SDL_SCANCODE_ESCAPE);
        RunTicks(20);
        EXPECT_FALSE(scene->Modals().DisplayedModal());
    }
}

// Digits are shortcuts for the menu's pages, but not while the player types into a text field.
TEST_F(KeysTest, DigitsCanBeTypedIntoAFilledLoginPage) {
    Open();
    Credential known;
    known.email = "clover@example.org";
    known.password = "burrow-42";
    // Set before the page is displayed, as the page takes its initial contents from it.
    Credential::CachedCredential() = known;
    MoveMouse({10, 10});
    scene->DisplayPulloutMenu(ZBPageData::LoginPageData());
    RunTicks(20);
    PressKey(SDL_SCANCODE_2);
    // The digit must replace the password that was filled in, not be appended to it, and the page
    // must stay open despite the shortcut on 2.
    Type("2");
    EXPECT_EQ(scene->Menu().CurrentPageData(), ZBPageData::LoginPageData());
    EXPECT_EQ(Child<TextField>(*scene->Menu().Page().PageContent(), "password").Text(), "2");
}

TEST_F(KeysTest, ArrowKeysStayInsideTheOpenMenu) {
    Open();
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(20);
    for (const SDL_Scancode way : {SDL_SCANCODE_UP, SDL_SCANCODE_RIGHT, SDL_SCANCODE_DOWN, SDL_SCANCODE_LEFT}) {
        // Nine steps in one direction are meant to run into the edge of the menu, where the
        // selection could slip out to what lies behind it.
        for (int i = 0; i < 9; ++i) {
            PressKey(way);
            const SceneObject* selected = scene->GetCanvas().Selected();
            ASSERT_TRUE(selected);
            // The menu is taken to be everything below its grandparent, so controls beside the
            // page count as inside.
            EXPECT_TRUE(Ancestors::Contain(selected, *scene->Menu().Owner().Parent()->Parent())) << selected->name;
        }
    }
}

// A fast typist may press two keys within one frame.
TEST_F(KeysTest, NumberKeysHandleFastTyping) {
    Open();
    std::string typed;
    SceneObject& object = scene->GetScene().Create("pad");
    // Inactive while it is set up, so that the layer is already chosen when the listener becomes
    // active.
    object.SetActive(false);
    auto& pad = object.AddComponent<NumberKeys>();
    pad.keyListenerLayer = KeyListenerLayer::Base;
    pad.onDigit.AddForever([&typed](int digit) { typed += std::to_string(digit); });
    pad.onBackspace.AddForever([&typed] { typed.pop_back(); });
    object.SetActive(true);
    // Pushes press and release without a frame in between, so several keys fall into the next
    // frame together.
    const auto press = [](SDL_Scancode key) {
        PushKey(key, true);
        PushKey(key, false);
    };
    // The three digits give "221" in one frame. Backspace and 0 then share a frame and must act in
    // order, giving "22" and "220"; the other way round, "221" would remain. The 0 of the keypad
    // makes it "2200".
    press(SDL_SCANCODE_2);
    press(SDL_SCANCODE_2);
    press(SDL_SCANCODE_1);
    RunTicks(1);
    press(SDL_SCANCODE_BACKSPACE);
    press(SDL_SCANCODE_0);
    RunTicks(1);
    press(SDL_SCANCODE_KP_0);
    RunTicks(1);
    EXPECT_EQ(typed, "2200");
}

} // namespace
} // namespace warren
