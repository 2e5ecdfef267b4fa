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

// Simulates mouse, touch, keyboard and controller by sending the events of real devices. Runs the game between the
// events, and can record it as a series of pictures. Pixels count from the lower left.
class InputSimulator {
public:
    explicit InputSimulator(Program& program) : _program(program) {}

    std::vector<Image> pictures;

    void Wait(int frames);
    // From now on, runs the game at this frame rate and takes a picture every 50 ms. 0 ends the film.
    void Film(int framesPerSecond);

    void MoveMouse(Vector2 pixel) { Mouse(SDL_MOUSEMOTION, pixel); }
    void Drag(Vector2 from, Vector2 to, Uint8 button = SDL_BUTTON_LEFT);
    void Key(const std::string& name, bool isDown);
    // Sends one event per character, as a keyboard does.
    void Type(const std::string& text);
    // Presses a control of a simulated controller, which is connected on first use.
    void Press(ControllerControl control, int frames);

    // Sets what PutDown(), Glide() and Lift() control: a finger by its number, or 0 for the mouse.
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
    float _filmSeconds = 0; // seconds since the last picture
    int _finger = 0;
    std::optional<DebugDevice> _controller;
    std::map<int, Vector2> _places; // the position of each finger; finger 0 is the mouse
};

} // namespace warren
