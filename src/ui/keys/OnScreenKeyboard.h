#pragma once

#include "ui/keys/KeyListener.h"

#include <array>
#include <functional>

union SDL_Event;

namespace warren {

class TextField;

struct OnScreenKeyboardActionSet {
    PlayerAction up{"Up", {ControllerControl::DPadUp, ControllerControl::LeftStickUp}};
    PlayerAction right{"Right", {ControllerControl::DPadRight, ControllerControl::LeftStickRight}};
    PlayerAction down{"Down", {ControllerControl::DPadDown, ControllerControl::LeftStickDown}};
    PlayerAction left{"Left", {ControllerControl::DPadLeft, ControllerControl::LeftStickLeft}};
    PlayerAction write{"Write", {ControllerControl::Action1}};
    PlayerAction done{"Done", {ControllerControl::Action2}};
    PlayerAction erase{"Erase", {ControllerControl::Action3}};
    PlayerAction shift{"Shift", {ControllerControl::Action4}};
    std::array<PlayerAction*, 8> All() { return {&up, &right, &down, &left, &write, &done, &erase, &shift}; }
};

// An on-screen keyboard for players with a controller. The field stays selected, and gets the same events as from a
// real keyboard. Uses the template "letter_board".
class OnScreenKeyboard final : public KeyListener<OnScreenKeyboardActionSet> {
public:
    // Opens the keyboard until the player presses "Done", or leaves the field in another way.
    static void Open(TextField& field, std::function<void()> onDone);

    void OnCreate() override;
    void OnDisable() override;
    void Update() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(OnScreenKeyboardActionSet& actions) override;
    void Choose(int column, int row);
    void Show();
    size_t Chosen() const;
    char Letter(size_t key) const;
    void Tell(const SDL_Event& event) const;

    Ref<TextField> _field;
    std::function<void()> _onDone;
    int _column = 0;
    int _row = 1;
    bool _isShifted = false;
};

} // namespace warren
