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

// Lets a keyboard or a controller work the controls below its object: it moves the selection, clicks what is selected,
// and tells when the player confirms the whole form or wants to leave it. Up and down go round, and so do tabs.
//
// What stands in no form is worked by the topmost form of the active layer.
class FormNavigation : public KeyListener<FormNavigationActionSet> {
public:
    bool isRing = false; // left and right go round too, as in a bar of buttons

    // Selected by the first key while nothing is. Without one it is the highest control.
    Ref<Control> defaultSelection;

    float sliderSpeed = 1; // of what left and right change, a second

    Event<Control&> onNavigate;
    Event<Control&> onSliderValueChanged; // once the key is let go
    Event<> onFormSubmit;
    Event<> onBackPressed;

    // "defaultSelection" is the name of a child.
    static const Record<FormNavigation>& Settings();

    void SelectDefault();
    // Something has opened: what was selected lies below it now. Who uses a mouse or fingers sees nothing selected.
    void BeginSelection();
    // This time there, if it can be selected.
    void BeginSelectionAt(Control* first);

    // The key that leads back, besides the controller's button; Key::None leaves only that.
    void SetBackKey(Key key);

    Control* FindDefault() const; // where the selection begins; null when nothing can be selected

    void OnCreate() override;

protected:
    void UpdateActions(FormNavigationActionSet& actions) override;

    // Where the keys lead from there; null for nowhere.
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
    Control* NextOrRound(const Control& from, Nav direction) const;
    Control* NeighbourInRow(const Control& from, Nav side) const;
    Control* NextRow(const Control& from, bool isUp) const;
    Control* ReadOn(const Control& from, Nav along, Nav onwards) const;
    void NavigateTo(Control* next);

    std::string _defaultSelectionName;
    Key _backKey = Key::Backspace;
};

} // namespace warren
