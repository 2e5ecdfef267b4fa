#include "ui/keys/FormNavigation.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/WorkedInterface.h"

namespace warren {
namespace {

struct FormNavigationTest : WorkedInterface {
    FormNavigation* form = nullptr;

    void OpenForm() {
        Read(R"({"test_form": {
            "FormNavigation": {"defaultSelection": "second"}, "Column": {"gap": 10},
            "children": {
                "first": {"is": "button"}, "second": {"is": "button"}, "off": {"is": "button"},
                "last": {"Row": {"gap": 10}, "children": {"left": {"is": "button"}, "right": {"is": "button"}}}}}})");
        Open();
        form = canvas->Make("test_form").GetComponent<FormNavigation>();
        form->keyListenerLayer = 1;
        Child<Button>(*form, "off").SetInteractable(false);
        keys->SetActiveKeyListenerLayer(1);
    }
};

TEST_F(FormNavigationTest, KeysMoveToTheNearestAndRound) {
    OpenForm();
    std::string way;
    for (const SDL_Scancode key : {SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT,
                                   SDL_SCANCODE_TAB, SDL_SCANCODE_DOWN, SDL_SCANCODE_UP, SDL_SCANCODE_TAB}) {
        PressKey(key);
        way += SelectedName() + " ";
    }
    EXPECT_EQ(way, "second right left left right first right first ");
}

TEST_F(FormNavigationTest, LinksLeadOnPastWhatIsSwitchedOff) {
    OpenForm();
    auto& first = Child<Button>(*form, "first");
    auto& off = Child<Button>(*form, "off");
    auto& right = Child<Button>(*form, "right");
    SelectableExtensions::SetNavigateVerticallyBetween(first, off);
    SelectableExtensions::SetNavigateVerticallyBetween(off, right);
    canvas->Select(&first.Owner());
    PressButton(ControllerControl::DPadDown);
    EXPECT_EQ(SelectedName(), "right");
    SelectableExtensions::SetNavigateTo(first, &first, {Nav::Down});
    canvas->Select(&first.Owner());
    PressKey(SDL_SCANCODE_DOWN);
    EXPECT_EQ(SelectedName(), "first");
}

TEST_F(FormNavigationTest, SelectClicksAndTheRestIsTold) {
    OpenForm();
    std::string heard;
    Child<Button>(*form, "second").onClick.AddForever([&] { heard += "click "; });
    form->onFormSubmit.AddForever([&] { heard += "submit "; });
    form->onBackPressed.AddForever([&] { heard += "back "; });
    PressKey(SDL_SCANCODE_RETURN); // shows what the next one will click
    PressKey(SDL_SCANCODE_RETURN);
    PressButton(ControllerControl::Action1);
    PressKey(SDL_SCANCODE_SPACE);
    PressKey(SDL_SCANCODE_BACKSPACE);
    form->SetBackKey(Key::Escape);
    PressKey(SDL_SCANCODE_BACKSPACE);
    PressKey(SDL_SCANCODE_ESCAPE);
    form->SetBackKey(Key::None);
    PressKey(SDL_SCANCODE_ESCAPE);
    PressButton(ControllerControl::Action2);
    EXPECT_EQ(heard, "click click submit back back back ");
}

struct TestSlider final : Control {
    float value = 0;
    bool ChangesSideways() const override { return true; }
    void ChangeSideways(float amount) override { value += amount; }
};

TEST_F(FormNavigationTest, ASliderIsChangedWhileAKeyIsHeldAndTellsAtTheEnd) {
    OpenForm();
    SceneObject& object = canvas->Make("text", &form->Owner());
    auto& slider = object.AddComponent<TestSlider>();
    std::string told;
    form->onSliderValueChanged.AddForever([&](const Control&) { told += "changed "; });
    form->sliderSpeed = 10;
    canvas->Select(&object);
    PressedDevices::Set(SDL_SCANCODE_RIGHT, true);
    Wait(0.5f);
    EXPECT_NEAR(slider.value, 5, 0.4f);
    EXPECT_EQ(told, "");
    PressedDevices::Set(SDL_SCANCODE_RIGHT, false);
    Frame();
    EXPECT_EQ(told, "changed ");
    EXPECT_EQ(canvas->Selected(), &object);
}

} // namespace
} // namespace warren
