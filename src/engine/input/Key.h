#pragma once

#include <cstddef>
#include <cstdint>

namespace warren {

// Keys are identified by position, not by label, so that W, A, S and D are next to each other on every keyboard. The
// numbers are the key codes of the USB standard.
enum class Key : uint16_t {
    None = 0,
    A = 4,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    Digit0,
    Return,
    Escape,
    Backspace,
    Tab,
    Space,
    Minus,
    Equals,
    LeftBracket,
    RightBracket,
    Delete = 76,
    Right = 79,
    Left,
    Down,
    Up,
    KeypadEnter = 88,
    LeftControl = 224,
    LeftShift,
    LeftAlt,
    LeftCommand,
    RightControl,
    RightShift,
    RightAlt,
    RightCommand,
};

inline constexpr size_t KeyCount = 512;

} // namespace warren
