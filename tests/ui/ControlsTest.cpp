/*
 * Tests the controls of the interface by what a player does and sees. Each test makes a control
 * from a JSON template, sends it mouse events or calls, and compares its sprites, colours,
 * positions, sounds or events with what is expected. Frames are run where layout, routines or
 * fades need them, and left out where a change must show at once. The canvas, the mouse and the
 * palette come from Interface.
 */
#include "Interface.h"

#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/ContentShifter.h"
#include "ui/Dropdown.h"
#include "ui/EventToggleGroup.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/SelectionExtensions.h"
#include "ui/Slider.h"
#include "ui/StateGraphics.h"
#include "ui/Tabs.h"
#include "ui/panels/BubbleDisplay.h"

#include <array>
#include <set>

namespace warren {
namespace {

// Adds two templates that several tests share. Tests with special needs read their own in
// addition, before they make the control.
struct ControlsTest : Interface {
    ControlsTest() {
        Read(R"({
            "small_button": {"is": "button", "Element": {"width": 100, "height": 40}, "SelectableGraphicColor": {"graphic": "text"}},
            "group": {"is": "tabs", "children": {"a": {"is": "tab"}, "b": {"is": "tab"}, "c": {"is": "tab"}}}})");
        Open();
    }

    template<class T> T& Make(const char* name) { return canvas->Make<T>(name); }
};

TEST_F(ControlsTest, AButtonShowsItsStateAndIgnoresClicksWhileDisabled) {
    Button& button = Make<Button>("small_button");
    int clicks = 0;
    button.onClick.AddForever([&] { ++clicks; });
    const Picture& picture = *button.GetComponent<Picture>();
    const SpriteState& sprites = button.Sprites();
    // If the sprites were missing, the comparisons below would compare null with null and prove
    // nothing.
    ASSERT_TRUE(sprites.normal && sprites.highlighted && sprites.pressed && sprites.disabled);
    EXPECT_EQ(picture.GetSprite(), sprites.normal);

    const Vector2 middle = MiddleOf(button);
    MoveMouse(middle);
    EXPECT_EQ(picture.GetSprite(), sprites.highlighted);
    Press(middle);
    EXPECT_EQ(picture.GetSprite(), sprites.pressed);
    Release(middle);
    // The right button presses and releases with the same sounds, but is no click. That is why
    // there are four sounds and only one click.
    Press(middle, SDL_BUTTON_RIGHT);
    Release(middle, SDL_BUTTON_RIGHT);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(sounds, (std::vector<std::string>{"ui_press", "ui_release", "ui_press", "ui_release"}));

    button.SetInteractable(false);
    EXPECT_EQ(picture.GetSprite(), sprites.disabled);
    Click(button);
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, ContentMovesOncePerPress) {
    Button& button = Make<Button>("small_button");
    RunFrame();
    // Fetched once and held by reference, so each check below sees the current position.
    const SceneObject& text = *TransformExtensions::FindRecursive(button.Owner(), "text");
    const Vector2 middle = MiddleOf(button);
    Press(middle);
    EXPECT_EQ(text.LocalPosition().y, -2);
    // Leaving the button takes back the shift although the mouse button is still down. The release
    // outside must then change nothing, or the text would end up at 2.
    MoveMouse({1, 1});
    EXPECT_EQ(text.LocalPosition().y, 0);
    Release({1, 1});
    EXPECT_EQ(text.LocalPosition().y, 0);

    // The toggle is on from the start: the shift is applied once, undone while the toggle is inactive, and applied
    // again.
    Read(R"({"switch": {"Toggle": {"isOn": true}, "ContentShifter": {}, "children": {"text": {}}}})");
    Toggle& toggle = Make<Toggle>("switch");
    const SceneObject& label = *toggle.Owner().Children().front();
    // Two frames, because a shift that was applied anew in each frame would show only in the
    // second one, as -4.
    RunFrame();
    RunFrame();
    EXPECT_EQ(label.LocalPosition().y, -2);
    toggle.Owner().SetActive(false);
    EXPECT_EQ(label.LocalPosition().y, 0);
    toggle.Owner().SetActive(true);
    RunFrame();
    EXPECT_EQ(label.LocalPosition().y, -2);
    toggle.SetIsOn(false);
    EXPECT_EQ(label.LocalPosition().y, 0);
}

TEST_F(ControlsTest, SkinsKeepTheirTextColourAndFlashingRestoresTheLook) {
    Button& button = Make<Button>("small_button");
    RunFrame();
    const Label& label = Child<Label>(button, "text");
    const auto& selectable = *button.GetComponent<SelectableGraphicColor>();
    // A copy, since the flash changes the sprites of the button itself.
    const SpriteState before = button.Sprites();

    const RoutineHandle flash = button.StartRoutine(ButtonExtensions::FlashGold(&button, true));
    // While the flash runs, the component that colours the text is switched off. It must be on
    // again afterwards, or the text would no longer react.
    EXPECT_FALSE(selectable.IsActiveAndEnabled());
    // The limit of 70 frames turns a flash that doesn't end into a failure instead of an endless
    // test.
    for (int i = 0; i < 70 && flash.IsRunning(); ++i)
        RunFrame();
    EXPECT_FALSE(flash.IsRunning());
    EXPECT_EQ(button.Sprites(), before);
    EXPECT_TRUE(selectable.IsActiveAndEnabled());
    EXPECT_EQ(label.GetColor(), palette.darkTextColor);

    ButtonExtensions::MakePurpleDarkButton(button);
    EXPECT_EQ(label.GetColor(), palette.lightTextColor);
    // Hovering makes the button set its colours again, which must not bring back the dark text of
    // the earlier skin.
    MoveMouse(MiddleOf(button));
    EXPECT_EQ(label.GetColor(), palette.lightTextColor);
}

TEST_F(ControlsTest, KeysTriggerADisabledGraphicButton) {
    GraphicButton& button = Make<GraphicButton>("text_button");
    button.Text()->SetText("more");
    int clicks = 0;
    button.onClick.AddForever([&] { ++clicks; });
    EXPECT_EQ(button.normalColor, palette.darkTextColor);
    // Disabling stops the mouse but not OnSubmit(), so the single click counted at the end comes
    // from the call.
    button.SetInteractable(false);
    Click(button);
    EXPECT_EQ(clicks, 0);
    button.OnSubmit();
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, AHighlightedTextButtonHasOneColour) {
    Read(R"({"seller": {"is": "text_button", "Element": {"width": 200, "height": 20}, "children": {"line": null}}})");
    GraphicButton& button = Make<GraphicButton>("seller");
    button.Text()->SetRichText("by <color=#75697A>Somebody</color>");
    // Draws the whole canvas into a new list and counts the different vertex colours. Anything
    // else that is visible would count too, so the test keeps the button alone.
    const auto countColors = [this] {
        DrawList list;
        canvas->Draw(list);
        std::set<std::array<uint8_t, 4>> colors;
        for (const DrawVertex& vertex : list.Vertices())
            colors.insert(std::to_array(vertex.color));
        return colors.size();
    };
    RunFrame();
    // The colour of the button and the one from the tag. While the mouse is over the button, the
    // highlight must also replace the colour of the tag.
    EXPECT_EQ(countColors(), 2u);
    MoveMouse(MiddleOf(button));
    EXPECT_EQ(countColors(), 1u);
    MoveMouse({1, 1});
    EXPECT_EQ(countColors(), 2u);
}

TEST_F(ControlsTest, OnlySelectionByKeysIsMarked) {
    Read(R"({"marked": {"Button": {}, "Picture": {"color": "gray"}, "OnSelectColor": {"selectedColor": "gold"}}})");
    Button& button = Make<Button>("marked");
    const Picture& picture = *button.GetComponent<Picture>();
    std::vector<std::string> told;
    const Subscription selected =
        LoggingSelector::OnSelect().Add([&](SceneObject& object) { told.push_back("+" + object.name); });
    const Subscription left =
        LoggingSelector::OnDeselect().Add([&](SceneObject& object) { told.push_back("-" + object.name); });

    // Selected directly on the canvas with true, the button keeps its gray. It isn't reported to
    // the two listeners either, as `told` shows below.
    canvas->Select(&button.Owner(), true);
    EXPECT_EQ(picture.GetColor(), palette.grayColor);
    canvas->Select(nullptr);
    SceneObjectExtensions::Select(button.Owner(), "test");
    EXPECT_EQ(picture.GetColor(), palette.goldColor);
    LoggingSelector::DeselectCurrent(*canvas, "test");
    // Nothing is selected any more at the second call, so only one "-marked" may be reported.
    LoggingSelector::DeselectCurrent(*canvas, "test");
    EXPECT_EQ(picture.GetColor(), palette.grayColor);
    EXPECT_EQ(told, (std::vector<std::string>{"+marked", "-marked"}));

    SceneObjectExtensions::Select(button.Owner(), "test");
    // Destroying the selected object must also clear the selection, or the canvas would keep a
    // pointer to an object that is gone.
    scene.Destroy(button.Owner());
    EXPECT_EQ(canvas->Selected(), nullptr);
}

TEST_F(ControlsTest, HoveringAButtonShowsItsBubble) {
    Button& button = Make<Button>("restart_button");
    const BubbleDisplay& bubble = Child<BubbleDisplay>(button, "about");
    // Runs 30 frames, which must be enough for the bubble to appear or vanish completely.
    const auto fade = [this] {
        for (int frame = 0; frame < 30; ++frame)
            RunFrame();
    };
    // An inactive bubble counts as fully transparent, whatever tint it was left with.
    const auto alpha = [&] { return bubble.IsActiveAndEnabled() ? bubble.GetComponent<Element>()->tint.a : 0; };
    EXPECT_EQ(alpha(), 0);
    MoveMouse(MiddleOf(button));
    fade();
    EXPECT_EQ(alpha(), 1);
    MoveMouse({0, 0});
    fade();
    EXPECT_EQ(alpha(), 0);

    MoveMouse(MiddleOf(button));
    scene.Destroy(button.Owner()); // the button changes its state once more while it is destroyed
    RunFrame();
}

TEST_F(ControlsTest, SettingAToggleSilentlyUpdatesItsColours) {
    Read(R"({"eraser": {"Toggle": {}, "Picture": {"color": "darkText"},
                        "ToggleGraphicColor": {"normalColorOn": "lightText", "highlightedColorOn": "lightText"}}})");
    Toggle& toggle = Make<Toggle>("eraser");
    const Picture& picture = *toggle.GetComponent<Picture>();
    RunFrame();
    // Taken after a frame, when the toggle has applied its colour for the off state.
    const Color off = picture.GetColor();
    toggle.SetIsOn(true);
    EXPECT_NE(picture.GetColor(), off);
    // Silent means without an event, but the look must follow all the same.
    toggle.SetIsOnSilently(false);
    EXPECT_EQ(picture.GetColor(), off);
}

// Writes all events into one string, which makes their order visible. "1-2" means that toggle 1
// went off while toggle 2 was already on, "=2" that the group reported index 2, and "2+2" that
// toggle 2 went on.
TEST_F(ControlsTest, TheOldToggleOfAGroupRaisesItsEventFirst) {
    EventToggleGroup& group = Make<EventToggleGroup>("group");
    std::string told;
    for (int i = 0; i < 3; ++i) {
        Toggle& toggle = *group.Toggles()[static_cast<size_t>(i)];
        toggle.onValueChanged.AddForever([&, i](bool isOn) {
            // Looked up during the event, to show what a listener finds at that moment. It is also
            // 0 if no toggle is on.
            const int active = group.Toggles()[1]->IsOn() ? 1 : group.Toggles()[2]->IsOn() ? 2 : 0;
            told += std::to_string(i) + (isOn ? "+" : "-") + std::to_string(active) + " ";
        });
    }
    group.onActiveTogglesChanged.AddForever(
        [&](ToggleGroup&, Toggle&, int index) { told += "=" + std::to_string(index) + " "; });
    // The group reports before the new toggle does, and no toggle reports that it went off.
    group.ActivateToggleIndex(1);
    EXPECT_EQ(told, "=1 1+1 ");
    told.clear();
    RunFrame();
    Click(*group.Toggles()[2]);
    // The state of the group is complete before the first listener is called: even the event of
    // the old toggle already finds the new one on.
    EXPECT_EQ(told, "1-2 =2 2+2 ");
    told.clear();
    // A click on the toggle that is on neither switches it off nor raises an event.
    Click(*group.Toggles()[2]);
    EXPECT_EQ(told, "");
    // Choosing the same index by code does tell the group's listeners again, though no toggle
    // changes.
    group.ActivateToggleIndex(2);
    EXPECT_EQ(told, "=2 ");
}

TEST_F(ControlsTest, ASliderFollowsThePointer) {
    Slider& slider = Make<Slider>("slider");
    std::vector<float> values;
    slider.onValueChanged.AddForever([&](float value) { values.push_back(value); });
    slider.SetRange(0, 10);
    slider.SetValue(4);
    slider.SetValue(4);
    // Neither setting the range nor setting the same value again raises an event.
    EXPECT_EQ(values, std::vector<float>{4});
    int releases = 0;
    slider.onReleased.AddForever([&] { ++releases; });
    const Vector2 middle = MiddleOf(slider);
    Press(middle);
    // A press moves the value to the pointer at once: the middle of 0 to 10 is 5, give or take a
    // pixel.
    EXPECT_NEAR(slider.Value(), 5, 0.05);
    // Far beyond the right end the value stays at the maximum, and the slider goes on following
    // although the pointer has left it.
    MoveMouse({5000, middle.y});
    EXPECT_EQ(slider.Value(), 10);
    // The release counts even far away from the slider, since the press began on it.
    Release({5000, middle.y});
    EXPECT_EQ(releases, 1);
    // The knob gets its new place only with the next layout, so one is forced before its position
    // is read.
    canvas->UpdateLayout();
    EXPECT_NEAR(Child<Element>(slider, "knob").RectOnCanvas().x, 380 - 12 - 16, 0.1);
}

// The values have gaps and aren't in ascending order, so that an index mistaken for a value, or
// the reverse, is noticed.
enum class Fruit { Apple = 3, Pear = 1, Plum = 7 };

} // namespace

inline constexpr EnumName FruitNames[] = {{"Apple", 3}, {"Pear", 1}, {"Plum", 7}};
// NamesOf can't be specialised inside the unnamed namespace, as that doesn't enclose the template.
// This is why it is closed above and opened again below.
template<> inline constexpr std::span<const EnumName> NamesOf<Fruit> = FruitNames;

namespace {

TEST_F(ControlsTest, ADropdownOpensAndChooses) {
    Dropdown& dropdown = Make<Dropdown>("dropdown");
    // At the top of the canvas there is room for the options, which open below the dropdown.
    dropdown.GetComponent<Element>()->EditPlace().y = AlignY::Top;
    auto& fruits = dropdown.Owner().AddComponent<EnumDropdown<Fruit>>();
    std::vector<Fruit> chosen;
    fruits.onValueChanged.AddForever([&](Fruit fruit) { chosen.push_back(fruit); });
    // The options are ordered by value, not by declaration: Pear (1), Apple (3), Plum (7). Pear is
    // therefore the first and chosen at the start.
    EXPECT_EQ(fruits.GetValue(), Fruit::Pear);

    Click(dropdown);
    ASSERT_TRUE(dropdown.IsOpen());
    RunFrame();
    const Vector2 middle = MiddleOf(dropdown);
    // The offsets add up to 90 below the middle, which hits the second option, Apple.
    Press(middle + Vector2{0, -20 - 4 - 6 - 40 - 20});
    Release(middle + Vector2{0, -20 - 4 - 6 - 40 - 20});
    EXPECT_EQ(chosen, std::vector{Fruit::Apple});
    EXPECT_FALSE(dropdown.IsOpen());

    RunFrame();
    Click(dropdown);
    RunFrame();
    Press({20, 20});
    Release({20, 20});
    EXPECT_FALSE(dropdown.IsOpen()) << "a click outside the dropdown must close it";
    // Takes an index, not a value of the enum: 2 is the third option, Plum. The count below shows
    // that no event was raised.
    dropdown.SetValueSilently(2);
    EXPECT_EQ(fruits.GetValue(), Fruit::Plum);
    EXPECT_EQ(chosen.size(), 1u);
}

// The first tab opens without a call, as "text" in the result shows. Going straight to the third
// must not create the second on the way.
TEST_F(ControlsTest, OnlyTheOpenTabExists) {
    Read(R"({"book": {
        "Column": {}, "Tabs": {"contents": ["text", "panel", "title"]},
        "children": {"group": {"is": "group"}, "content": {"Element": {"grow": 1}}}}})");
    Tabs& tabs = Make<Tabs>("book");
    std::string opened;
    tabs.onOpened.AddForever([&](int, SceneObject& content) { opened += content.name + " "; });
    RunFrame();
    tabs.Open(2);
    RunFrame();
    EXPECT_EQ(opened, "text title ");
    // The content of the first tab must be gone, not just hidden, so a single child is left.
    EXPECT_EQ(TransformExtensions::FindRecursive(tabs.Owner(), "content")->Children().size(), 1u);
}

} // namespace
} // namespace warren
