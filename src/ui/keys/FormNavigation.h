#pragma once

#include "ui/keys/KeyListener.h"
#include "ui/keys/SelectableExtensions.h"

#include <array>
#include <string>

namespace warren {

class Canvas;

struct FormNavigationActionSet {
    PlayerAction navUp{"Navigate Up", {Key::Up, ControllerControl::LeftStickUp, ControllerControl::DPadUp}};
    PlayerAction navRight{"Navigate Right",
                          {Key::Right, ControllerControl::LeftStickRight, ControllerControl::DPadRight}};
    PlayerAction navDown{"Navigate Down", {Key::Down, ControllerControl::LeftStickDown, ControllerControl::DPadDown}};
    PlayerAction navLeft{"Navigate Left", {Key::Left, ControllerControl::LeftStickLeft, ControllerControl::DPadLeft}};
    PlayerAction navNext{"Navigate Next", {Key::Tab}};
    PlayerAction navPrevious{"Navigate Previous",
                             {KeyCombination{Key::LeftShift, Key::Tab}, KeyCombination{Key::RightShift, Key::Tab}}};
    PlayerAction select{"Select", {Key::KeypadEnter, Key::Return, ControllerControl::Action1}};
    PlayerAction submit{"Submit", {Key::Space, ControllerControl::Action3}};
    PlayerAction back{"Back", {Key::Backspace, ControllerControl::Action2}};

    std::array<PlayerAction*, 9> All() {
        return {&navUp, &navRight, &navDown, &navLeft, &navNext, &navPrevious, &select, &submit, &back};
    }
};

// Lets the player use the controls below its object by keyboard or controller. It moves the selection, clicks the
// selected control, and reports when the player confirms or leaves the form. Up and down wrap around, and so does the
// selection among tabs.
//
// Controls that are in no form belong to the topmost form of the active layer.
class FormNavigation : public KeyListener<FormNavigationActionSet> {
public:
    bool isRing = false; // left and right wrap around, too, as in a bar of buttons

    // The control that the first key press selects. If null, the highest control.
    Ref<Control> defaultSelection;

    float sliderSpeed = 1; // change per second while left or right is held

    Event<Control&> onNavigate;
    Event<Control&> onSliderValueChanged; // raised when the player releases the key that has moved the slider
    Event<> onFormSubmit;
    Event<> onBackPressed;

    // The setting "defaultSelection" is the name of a child.
    static const Record<FormNavigation>& Settings();

    void SelectDefault();
    // Call this when the form has opened over the previous selection. Selects the default control if the player uses
    // keys; otherwise selects nothing.
    void BeginSelection();
    // Like BeginSelection(), but selects `first`, if that control can be selected.
    void BeginSelectionAt(Control* first);

    // Sets the key that leads back, in addition to the controller's button. Key::None leaves only the button.
    void SetBackKey(Key key);

    Control* FindDefault() const; // the control where the selection begins; null if none can be selected

    void OnCreate() override;

protected:
    void UpdateActions(FormNavigationActionSet& actions) override;

    // The control that the keys lead to from `from`; null if there is none.
    virtual Control* Neighbour(const Control& from, Nav direction) const;

    Control* Selected() const;
    bool IsResponsibleFor(const Control& control) const;

private:
    void OnActionSetCreated() override { SetBackKey(_backKey); }

    Canvas& GetCanvas() const;
    bool IsValidSelectable(const Control& candidate, const Control& current) const;

    void Submit(SceneObject& selected) const;
    void ChangeSideways(FormNavigationActionSet& actions, Control& slider);
    void Navigate(FormNavigationActionSet& actions, const Control* selected);
    Control* NextValidSelectable(const Control& from, Nav direction) const;
    Control* LastValidSelectable(const Control& from, Nav direction) const;
    Control* NextOrWrapAround(const Control& from, Nav direction) const;
    Control* NeighbourInRow(const Control& from, Nav side) const;
    Control* NextRow(const Control& from, bool isUp) const;
    Control* NextInReadingOrder(const Control& from, Nav along, Nav onwards) const;
    void NavigateTo(Control* next);

    std::string _defaultSelectionName;
    Key _backKey = Key::Backspace;
};

} // namespace warren
