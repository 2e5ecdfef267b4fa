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

// That of an event's button; none for those that the game doesn't know.
std::optional<MouseButton> MouseButtonOf(int button);

struct Mouse {
    Vector2 position;
    Vector2 pressedAt; // where a button went down last
    Vector2 movement;  // since the last frame
    Vector2 wheel;
    ButtonStates<MouseButton, 3> buttons;
};

// A finger on the screen.
struct Touch {
    int64_t id = 0;
    Vector2 position;
    Vector2 begin;
    bool hasBegun = true; // this frame
    bool isDown = true;   // otherwise it has been lifted within the frame in which it came
};

// Everything the player holds or touches, as it is in this frame. Places are in pixels of the screen, y growing
// upwards.
//
// Each frame: BeginFrame, then Handle with every event of the window, then whoever wants to know.
class InputDevices {
public:
    Screen screen; // kept up to date by whoever owns the window

    // Raised by Handle.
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
    // In this frame, one after the other; whoever types quickly may have pressed one twice.
    const std::vector<Key>& PressedKeys() const { return _pressedKeys; }
    const Mouse& GetMouse() const { return _mouse; }
    const std::vector<Touch>& Touches() const { return _touches; }             // in the order in which they came
    const std::vector<Touch>& LiftedTouches() const { return _liftedTouches; } // in this frame

    // The one used last; null when none is attached.
    const Controller* ActiveController() const { return _active; }

    // The player's wish.
    bool vibrationEnabled = true;

    // Shakes the active controller, if it can. One that lies on the table while the player types keeps still.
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
    bool _isControllerHeld = false; // it was used after keys and mouse
};

} // namespace warren
