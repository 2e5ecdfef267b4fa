#pragma once

#include "core/DebugDevice.h"
#include "engine/MainLoop.h"
#include "engine/Vector.h"
#include "engine/graphics/Image.h"

#include <SDL2/SDL.h>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class Program;

// Somebody's hands at mouse, touch screen, keyboard and controller, by the events that a device would send. Time passes
// while they move, and can be filmed. Pixels count from the lower left.
class InputSimulator {
public:
    explicit InputSimulator(Program& program) : _program(program) {}

    std::vector<Image> pictures;

    void Wait(int frames);
    // Takes a picture every 50 ms from now on; 0 ends that.
    void Film(int framesPerSecond);

    void MoveMouse(Vector2 pixel) { Mouse(SDL_MOUSEMOTION, pixel); }
    void Drag(Vector2 from, Vector2 to, Uint8 button = SDL_BUTTON_LEFT);
    void Key(const std::string& name, bool isDown);
    // Letter by letter, as a keyboard sends them.
    void Type(const std::string& text);
    // On a controller, which is plugged in when it is needed first.
    void Press(ControllerControl control, int frames);

    // What presses from now on: a finger by its number, or 0 for the mouse.
    void UseFinger(int finger) { _finger = finger; }
    void PutDown(Vector2 pixel);
    void Glide(Vector2 to);
    void Lift();

private:
    void Mouse(Uint32 type, Vector2 pixel, Uint8 button = SDL_BUTTON_LEFT);
    void Touch(Uint32 type);

    Program& _program;
    float _frameSeconds = MainLoop::FixedDelta;
    bool _isFilming = false;
    float _filmSeconds = 0; // since the last picture
    int _finger = 0;
    std::optional<DebugDevice> _controller;
    std::map<int, Vector2> _places; // of the fingers and the mouse
};

} // namespace warren
