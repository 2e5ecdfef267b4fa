/*
 * Checks what changes when the player switches between keyboard, controller and mouse. The fixture
 * adds the icon mappings and the listener for device changes to one scene object, and the listener
 * follows the same simulated devices that the tests press. A test opens the canvas, makes an
 * object from a template, lets different devices take turns, and checks the badge, the typed text,
 * the cursor or the selection.
 */
#include "core/InputDeviceChangeListener.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/TextField.h"
#include "ui/WorkedInterface.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/MouseListener.h"

namespace warren {
namespace {

struct DeviceChangeTest : WorkedInterface {
    DeviceChangeTest() {
        SceneObject& input = scene.Create("input");
        input.AddComponent<DeviceIconManager>().LoadDefaultMappings(*sprites);
        input.AddComponent<InputDeviceChangeListener>().ListenTo(pressed.devices);
    }
};

TEST_F(DeviceChangeTest, ABadgeShowsTheKeyOfTheDeviceInUse) {
    Open();
    auto& badge = *canvas->Make("key_badge").GetComponent<KeyBadge>();
    EXPECT_FALSE(badge.Owner().IsActive());
    badge.BindToPlayerAction({"Leave", {Key::Escape, ControllerControl::Action2}});
    // The size is up to date only after a layout. ESC is expected to get the width for long texts.
    canvas->UpdateLayout();
    EXPECT_EQ(Child<Label>(badge, "text").Source(), "ESC");
    EXPECT_EQ(badge.GetComponent<Element>()->Size().x, KeyBadge::LongTextWidth);

    // Neither DPadDown nor the A key belongs to the bound action. The press alone tells which
    // device is in use.
    PressButton(ControllerControl::DPadDown);
    EXPECT_FALSE(Child<Label>(badge, "text").Owner().IsActive());
    EXPECT_TRUE(Child<Picture>(badge, "glyph").GetSprite());
    PressKey(SDL_SCANCODE_A);
    EXPECT_TRUE(Child<Label>(badge, "text").Owner().IsActive());

    badge.BindToPlayerAction({"Info", {Key::I}});
    PressButton(ControllerControl::DPadDown);
    EXPECT_FALSE(badge.Owner().IsActive()) << "the controller has no button for this action";
    PressKey(SDL_SCANCODE_A);
    EXPECT_TRUE(badge.Owner().IsActive());
}

TEST_F(DeviceChangeTest, ControllersTypeWithTheOnScreenKeyboard) {
    Read(R"({"form": {"FormNavigation": {}, "Column": {}, "children": {
                 "name": {"is": "text_field"}, "other": {"is": "button"}}}})");
    Open();
    SceneObject& form = canvas->Make("form");
    form.GetComponent<FormNavigation>()->keyListenerLayer = 1;
    keys->SetActiveKeyListenerLayer(1);
    auto& field = Child<TextField>(*form.GetComponent<Element>(), "name");
    std::string ends;
    // The full stop shows how often the event fires: one call gives "qwS.", two would give two
    // stops.
    field.onEndEdit.AddForever([&](const std::string& text) { ends += text + "."; });

    using enum ControllerControl;
    // The letters typed are q, w, s and S. Only q, w and S remain, so Action3 and Action4 between
    // them erase the s and switch to capitals.
    for (const ControllerControl control : {DPadDown, Action1, // opens the on-screen keyboard
                                            Action1, DPadRight, Action1, DPadDown, Action1, Action3, Action4, Action1})
        PressButton(control);
    EXPECT_EQ(field.Text(), "qwS");
    EXPECT_EQ(ends, "");
    PressButton(Action2);
    EXPECT_EQ(ends, "qwS.");
    PressButton(DPadDown);
    EXPECT_EQ(SelectedName(), "other") << "the form must receive input again after typing";
}

TEST_F(DeviceChangeTest, KeysHideTheMouseAndUsingItClearsTheSelection) {
    Open();
    auto& mouse = scene.Create("mouse").AddComponent<MouseListener>();
    mouse.ListenTo(pressed.devices);
    auto& button = *canvas->Make("button").GetComponent<Button>();
    ClickMouse(MiddleOf(button));
    EXPECT_TRUE(button.IsHovered());
    EXPECT_EQ(SelectedName(), "nothing");

    PressButton(ControllerControl::DPadDown);
    EXPECT_FALSE(mouse.IsMouseCursorEnabled());
    EXPECT_FALSE(button.IsHovered());
    ClickMouse({5, 5});
    EXPECT_TRUE(mouse.IsMouseCursorEnabled());
    PressKey(SDL_SCANCODE_A);
    EXPECT_FALSE(mouse.IsMouseCursorEnabled());
}

} // namespace
} // namespace warren
