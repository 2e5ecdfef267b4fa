#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

struct SelectElementActionSet {
    PlayerAction nextElement{"Next Element", {Key::Tab, ControllerControl::RightBumper}};
    PlayerAction previousElement{"Previous Element",
                                 {KeyCombination{Key::LeftShift, Key::Tab}, KeyCombination{Key::RightShift, Key::Tab},
                                  ControllerControl::LeftBumper}};
    PlayerAction selectElement{"Select Element",
                               {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6,
                                Key::Digit7, Key::Digit8, Key::Digit9, Key::Digit0}};
    std::array<PlayerAction*, 3> All() { return {&previousElement, &nextElement, &selectElement}; }
};

// Lets the player select one of several cards by key: the next, the previous, or the one with a number. If there is
// only one card, the keys are left to other listeners.
class SelectElementListener : public KeyListener<SelectElementActionSet> {
public:
    void OnCreate() override;

protected:
    virtual int ElementCount() const = 0;
    virtual int SelectedElement() const = 0; // negative if none is selected
    virtual void SelectElement(int index) = 0;

    void UpdateActions(SelectElementActionSet& actions) override;

private:
    void SelectNeighbour(int step);
};

} // namespace warren
