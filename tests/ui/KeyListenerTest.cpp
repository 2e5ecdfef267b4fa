/*
 * Drives door listeners with simulated keys and controller buttons and checks which of them may
 * act. The tests open listeners in layers, switch layers through the manager, run frames and
 * compare the string that the listeners append to. As that string holds names and actions in
 * order, one comparison shows both who reacted and who stayed silent. Input turns into actions
 * when a frame runs, so a key set between two frames counts from the next one.
 */
#include "ui/keys/KeyListener.h"
#include "engine/MainLoop.h"
#include "ui/PressedDevices.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

#include <array>
#include <gtest/gtest.h>

namespace warren {
namespace {

// Open and close have a key and a controller button, so a test can trigger one action from two
// devices. All returns pointers into this object, which hold as long as the set stays where it is.
struct DoorActionSet {
    PlayerAction open{"Open", {Key::Return, ControllerControl::Action1}};
    PlayerAction close{"Close", {Key::Escape, ControllerControl::Action2}};
    PlayerAction knock{"Knock", {Key::K}};
    PlayerAction lock{"Lock", {KeyCombination{Key::LeftShift, Key::Tab}}};
    std::array<PlayerAction*, 4> All() { return {&open, &close, &knock, &lock}; }
};

// Appends its name and the action to a shared string, for example "menu open ". Knock and lock
// count when the key goes down, open and close when it comes up, so holding Return yields nothing
// until it is released.
struct DoorKeyListener final : KeyListener<DoorActionSet> {
    std::string* heard = nullptr;
    std::string name;
    std::function<void()> onClose;

    void UpdateActions(DoorActionSet& actions) override {
        KeyListener::UpdateActions(actions);
        if (TakeRelease(actions.open))
            *heard += name + "open ";
        if (TakePress(actions.knock))
            *heard += name + "knock ";
        if (TakePress(actions.lock))
            *heard += name + "lock ";
        // Stands last because onClose may switch the active layer; no action is read after the
        // switch.
        if (TakeRelease(actions.close)) {
            *heard += name + "close ";
            if (onClose)
                onClose();
        }
    }
};

struct KeyListenerTest : testing::Test {
    PressedDevices pressed;
    // The order of the members matters: the loop takes the scene and the manager is a component in
    // it, so the scene must be constructed before both.
    Scene scene;
    MainLoop loop{scene};
    KeyListenerManager& manager = scene.Create("app").AddComponent<KeyListenerManager>();
    std::string heard;

    KeyListenerTest() { manager.ListenTo(pressed.devices); }

    // The object stays inactive until the listener has its string, name and layer, so that
    // activation finds them complete.
    DoorKeyListener& Open(std::string name, int layer) {
        SceneObject& object = scene.Create(name);
        object.SetActive(false);
        auto& door = object.AddComponent<DoorKeyListener>();
        door.heard = &heard;
        door.name = std::move(name);
        door.keyListenerLayer = layer;
        object.SetActive(true);
        return door;
    }
    void Frame() {
        pressed.BeginFrame();
        loop.RunFrame(1.0f / 60);
    }
    // Runs one frame with the key down and one with it up, so actions on press and on release both
    // get their turn. Releases just this key; others that a test holds down stay down.
    std::string Press(SDL_Scancode key) {
        heard.clear();
        PressedDevices::Set(key, true);
        Frame();
        PressedDevices::Set(key, false);
        Frame();
        return heard;
    }
};

TEST_F(KeyListenerTest, OnlyTheActiveLayerListensAndClosingRestoresThePrevious) {
    const DoorKeyListener& level = Open("level ", KeyListenerLayer::Base);
    EXPECT_EQ(level.actionSet, nullptr);
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base, true);
    const DoorKeyListener& menu = Open("menu ", KeyListenerLayer::PulloutMenu);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "level open ");
    EXPECT_EQ(menu.actionSet, nullptr);

    manager.SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    // The second call must not add another entry for the layer, since the single restore below has
    // to lead back to Base.
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    heard.clear();
    pressed.Set(ControllerControl::Action1);
    Frame();
    Frame();
    EXPECT_EQ(heard, "menu open ");

    manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "level open ");
    manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::Base);
    EXPECT_EQ(manager.CurrentActiveLayer(), KeyListenerLayer::Base);
}

// A player who presses the key once more mustn't leave the new scene by accident.
TEST_F(KeyListenerTest, TheKeyThatOpenedASceneIsIgnoredThereForAMoment) {
    const auto wait = [this] {
        for (int frame = 0; frame < 60; ++frame)
            Frame();
    };
    Open("level ", KeyListenerLayer::Base);
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base, true);
    for (const SDL_Scancode key : {SDL_SCANCODE_K, SDL_SCANCODE_RETURN}) {
        wait();
        EXPECT_NE(Press(key), "");
        for (int i = 0; i < 2; ++i) { // once when the old scene closes, and once when the new one opens
            manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base, true);
            manager.DisableAllListeners();
        }
        // A whole second passes while the listeners are disabled, yet the key is still ignored
        // after they return. So the moment can't be counted from the key press.
        wait();
        manager.RestoreCurrentlyActiveKeyListenerLayer();
        EXPECT_EQ(Press(key), "");
        // Another key works at once: the block applies to the key that was used, not to the
        // listener.
        EXPECT_EQ(Press(SDL_SCANCODE_ESCAPE), "level close ");
        // What is heard during this wait is dropped, as Press clears the string first. Press then
        // finds the key already down and releases it, and neither may act; the press after that
        // counts again.
        PressedDevices::Set(key, true);
        wait();
        EXPECT_EQ(Press(key), "") << "a key that is still held must not count as pressed again";
        EXPECT_NE(Press(key), "");
    }
}

// On controllers, the same button closes a menu and restarts the level.
TEST_F(KeyListenerTest, TheButtonThatClosedAMenuIsIgnoredInTheLevelForAMoment) {
    Open("level ", KeyListenerLayer::Base);
    Open("menu ", KeyListenerLayer::PulloutMenu);
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base, true);
    const auto press = [this] {
        heard.clear();
        pressed.Set(ControllerControl::Action2);
        Frame();
        Frame();
        return heard;
    };
    // The reopened menu must react to the button at once, although the same button has just closed
    // it. The level must ignore the button, but not Escape, which triggers the same action.
    for (int i = 0; i < 2; ++i) { // opens and closes the menu twice
        manager.SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
        EXPECT_EQ(press(), "menu close ");
        manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    }
    EXPECT_EQ(press(), "");
    EXPECT_EQ(Press(SDL_SCANCODE_ESCAPE), "level close ");
    for (int frame = 0; frame < 60; ++frame)
        Frame();
    EXPECT_EQ(press(), "level close ");
}

TEST_F(KeyListenerTest, ALayerClosedBeneathAnotherIsSkippedLater) {
    Open("menu ", KeyListenerLayer::PulloutMenu);
    Open("modal ", KeyListenerLayer::Modal);
    for (const int layer : {KeyListenerLayer::Base, KeyListenerLayer::PulloutMenu, KeyListenerLayer::PulloutActionSheet,
                            KeyListenerLayer::Modal})
        manager.SetActiveKeyListenerLayer(layer);

    // The layer is closed while Modal lies above it, so Modal stays active. Closing Modal must
    // then skip the closed layer and lead to PulloutMenu.
    manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "modal open ");
    manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::Modal);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "menu open ");
}

TEST_F(KeyListenerTest, ALayerReopenedOnTopClosesOnlyOnce) {
    for (const int layer :
         {KeyListenerLayer::Base, KeyListenerLayer::Modal, KeyListenerLayer::PulloutMenu, KeyListenerLayer::Modal})
        manager.SetActiveKeyListenerLayer(layer);

    // Modal was activated twice, but the way back leads to PulloutMenu and then to Base, not
    // through the earlier Modal.
    manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::Modal);
    EXPECT_EQ(manager.CurrentActiveLayer(), KeyListenerLayer::PulloutMenu);
    manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    EXPECT_EQ(manager.CurrentActiveLayer(), KeyListenerLayer::Base);
}

TEST_F(KeyListenerTest, OnlyTheTopmostListenerHandlesAPress) {
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base);
    Open("scene ", KeyListenerLayer::Base);
    DoorKeyListener& popup = Open("popup ", KeyListenerLayer::Base);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "popup open ");
    EXPECT_EQ(Press(SDL_SCANCODE_K), "popup knock ");

    popup.Owner().SetActive(false);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "scene open ");
}

TEST_F(KeyListenerTest, AHeldKeyIsIgnoredByTheNextListener) {
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    Open("menu ", KeyListenerLayer::PulloutMenu);
    DoorKeyListener& sheet = Open("sheet ", KeyListenerLayer::PulloutActionSheet);
    sheet.onClose = [&] { manager.RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet); };

    PressedDevices::Set(SDL_SCANCODE_RETURN, true);
    PressedDevices::Set(SDL_SCANCODE_K, true);
    Frame();
    // Both keys are still down when the sheet takes over. K must not knock again there, and the
    // release of Return must not open, since its press came before the switch.
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::PulloutActionSheet);
    Frame();
    PressedDevices::Set(SDL_SCANCODE_RETURN, false);
    Frame();
    EXPECT_EQ(heard, "menu knock ");

    // onClose activates the menu's layer in the middle of the update, and the menu must not react
    // to the same Escape. The next Escape reaches it without any wait.
    EXPECT_EQ(Press(SDL_SCANCODE_ESCAPE), "sheet close ");
    EXPECT_EQ(Press(SDL_SCANCODE_ESCAPE), "menu close ");
}

TEST_F(KeyListenerTest, ATextFieldGetsTheTypingKeys) {
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base);
    Open("", KeyListenerLayer::Base);
    PressedDevices::Set(SDL_SCANCODE_K, true);
    Frame();
    manager.SetTyping(Typing::Line);
    EXPECT_EQ(Press(SDL_SCANCODE_K), "");
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "open ");

    PressedDevices::Set(SDL_SCANCODE_K, true);
    Frame();
    // K is still held when typing ends. The string isn't cleared after the Return above, so an
    // unchanged "open " shows that nothing was added.
    manager.SetTyping(Typing::None);
    Frame();
    EXPECT_EQ(heard, "open ") << "a key pressed while typing must not trigger its shortcut afterwards";
}

TEST_F(KeyListenerTest, NewListenersStayDisabledWhileAllAreDisabled) {
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base);
    Open("scene ", KeyListenerLayer::Base);
    manager.DisableAllListeners();
    Open("modal ", KeyListenerLayer::Modal);
    // The new layer is remembered but enables nothing yet; the restore below then starts with
    // Modal, not with the layer that was active when the listeners were disabled.
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Modal);
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "");
    manager.RestoreCurrentlyActiveKeyListenerLayer();
    EXPECT_EQ(Press(SDL_SCANCODE_RETURN), "modal open ");
}

TEST_F(KeyListenerTest, ACombinationNeedsBothKeys) {
    manager.SetActiveKeyListenerLayer(KeyListenerLayer::Base);
    Open("", KeyListenerLayer::Base);
    EXPECT_EQ(Press(SDL_SCANCODE_TAB), "");
    PressedDevices::Set(SDL_SCANCODE_LSHIFT, true);
    EXPECT_EQ(Press(SDL_SCANCODE_TAB), "lock ");
}

} // namespace
} // namespace warren
