#pragma once

#include "engine/Event.h"
#include "engine/Screen.h"
#include "engine/input/Controller.h"
#include "engine/input/Impact.h"
#include "engine/input/Key.h"

#include <memory>
#include <optional>
#include <vector>

union SDL_Event;

namespace warren {

enum class MouseButton : uint8_t { Left, Middle, Right };

// Converts the button number of an SDL event. Empty for buttons that the game doesn't use.
std::optional<MouseButton> MouseButtonOf(int button);

struct Mouse {
    Vector2 position;
    Vector2 pressedAt; // where a mouse button was last pressed
    Vector2 movement;  // since the last frame
    Vector2 wheel;
    ButtonStates<MouseButton, 3> buttons;
};

// A finger on the touchscreen.
struct Touch {
    int64_t id = 0;
    Vector2 position;
    Vector2 begin;
    bool hasBegun = true; // whether the touch began in this frame
    bool isDown = true;   // false if the finger came down and was lifted within the same frame
};

// The state of keyboard, mouse, touchscreen and controllers in the current frame. Positions are in pixels, y growing
// upwards.
//
// In each frame, call BeginFrame first, then Handle for every event of the window. After that, the state can be read.
class InputDevices {
public:
    Screen screen; // the window's owner must keep this up to date

    // Raised by Handle().
    Event<const Controller&> onControllerAttached;
    Event<const Controller&> onControllerDetached;
    Event<const Controller&> onActiveControllerChanged;

    InputDevices();
    InputDevices(const InputDevices&) = delete;
    InputDevices& operator=(const InputDevices&) = delete;
    ~InputDevices();

    void BeginFrame();
    void Handle(const SDL_Event& event);

    const ButtonStates<Key, KeyCount>& Keys() const { return _keys; }
    // The keys pressed in this frame, in order. A fast typist may press the same key twice.
    const std::vector<Key>& PressedKeys() const { return _pressedKeys; }
    const Mouse& GetMouse() const { return _mouse; }
    const std::vector<Touch>& Touches() const { return _touches; }             // in the order in which they began
    const std::vector<Touch>& LiftedTouches() const { return _liftedTouches; } // touches that ended in this frame

    // The controller that was used last; null if none is connected.
    const Controller* ActiveController() const { return _active; }

    // Whether the player's settings allow vibrations.
    bool vibrationEnabled = true;

    // Vibrates the active controller. Does nothing if the player used the keyboard or mouse last, because the
    // controller may lie on the table.
    void Play(Impact impact) const;

private:
    Vector2 PixelsFromPoints(int x, int y) const;
    void HandleTouch(const SDL_Event& event);
    void HandleController(const SDL_Event& event);
    void Attach(int deviceIndex);
    void Detach(int32_t id);
    Controller* Find(int32_t id);
    void Activate(Controller& controller);

    ButtonStates<Key, KeyCount> _keys;
    std::vector<Key> _pressedKeys;
    Mouse _mouse;
    std::vector<Touch> _touches;
    std::vector<Touch> _liftedTouches;
    std::vector<std::unique_ptr<Controller>> _controllers;
    Controller* _active = nullptr;
    bool _isControllerHeld = false; // whether a controller was used more recently than keys and mouse buttons
};

} // namespace warren
