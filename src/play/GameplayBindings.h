/*
 * Holds the default keys and controller button for each gameplay action as a constant table. A row
 * refers to its action by a pointer to member, so the table doesn't depend on a particular action
 * set.
 */
#pragma once

#include "play/GameplayActionSet.h"

#include <array>
#include <string_view>

namespace warren {

// None must stay the first enumerator, because its value of zero fills key slots that a row leaves
// out.
enum class Key { None, W, A, S, D, Up, Right, Down, Left, Space, Return, KeypadEnter };
enum class ControllerButton { None, DPadUp, DPadRight, DPadDown, DPadLeft, Action1, LeftTrigger };

struct GameplayBinding {
    GameplayActionSet::Action GameplayActionSet::* action;
    std::string_view name;
    // {Key::Space} leaves the second slot as None, and {} leaves both.
    std::array<Key, 2> keys;
    ControllerButton button;
};

inline constexpr GameplayBinding DefaultGameplayBindings[] = {
    {&GameplayActionSet::moveUp, "Move Up", {Key::W, Key::Up}, ControllerButton::DPadUp},
    {&GameplayActionSet::moveRight, "Move Right", {Key::D, Key::Right}, ControllerButton::DPadRight},
    {&GameplayActionSet::moveDown, "Move Down", {Key::S, Key::Down}, ControllerButton::DPadDown},
    {&GameplayActionSet::moveLeft, "Move Left", {Key::A, Key::Left}, ControllerButton::DPadLeft},
    {&GameplayActionSet::moveInDirection, "Move In Direction", {}, ControllerButton::Action1},
    {&GameplayActionSet::zoomOut, "Display Container Items", {Key::Space}, ControllerButton::LeftTrigger},
    {&GameplayActionSet::confirm, "Confirm", {Key::Return, Key::KeypadEnter}, ControllerButton::None},
};

} // namespace warren
