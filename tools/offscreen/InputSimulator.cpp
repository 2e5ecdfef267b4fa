/*
 * Turns calls such as Drag, Type or Glide into SDL events, pushes them on SDL's queue and runs
 * frames after each, so that the game can handle one before the next arrives. Time passes only in
 * Wait, which also takes the pictures of a film. PutDown, Glide and Lift share the place stored
 * for the current finger, so PutDown has to come first.
 */
#include "offscreen/InputSimulator.h"

#include "shell/Program.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace warren {

namespace {

SDL_Event EventOfType(Uint32 type) {
    SDL_Event event;
    SDL_zero(event);
    event.type = type;
    return event;
}

// Other keys give KMOD_NONE, which is 0, so Key leaves the modifier state as it is.
int ModifierOf(const std::string& key) {
    if (key == "Left Ctrl")
        return KMOD_LCTRL;
    if (key == "Left Shift")
        return KMOD_LSHIFT;
    return key == "Left Alt" ? KMOD_LALT : KMOD_NONE;
}

} // namespace

void InputSimulator::Wait(int frames) {
    constexpr float SecondsBetweenPictures = 0.05f;
    for (int i = 0; i < frames; ++i) {
        _program.RunFrame(_frameSeconds);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        _filmSeconds += _isFilming ? _frameSeconds : 0;
        // What exceeds 50 ms is kept for the next picture. At 25 frames per second, the second
        // frame reaches 0.08, takes a picture and leaves 0.03, so the third reaches 0.07 and takes
        // another.
        if (_filmSeconds < SecondsBetweenPictures)
            continue;
        _filmSeconds -= SecondsBetweenPictures;
        pictures.push_back(_program.TakePicture());
    }
}

void InputSimulator::Film(int framesPerSecond) {
    _isFilming = framesPerSecond > 0;
    _frameSeconds = _isFilming ? 1 / static_cast<float>(framesPerSecond) : MainLoop::FixedDelta;
    _filmSeconds = 0;
}

void InputSimulator::Mouse(Uint32 type, Vector2 pixel, Uint8 button) {
    SDL_Event event = EventOfType(type);
    const int x = static_cast<int>(pixel.x);
    // SDL counts y from the top: on a screen 736 high, pixel 100 becomes 636.
    const int y = _program.GetWindow().GetScreen().height - static_cast<int>(pixel.y);
    if (type == SDL_MOUSEMOTION) {
        event.motion.x = x;
        event.motion.y = y;
    } else {
        event.button.button = button;
        event.button.x = x;
        event.button.y = y;
    }
    SDL_PushEvent(&event);
    Wait(_isFilming ? 1 : 2);
}

void InputSimulator::Touch(Uint32 type) {
    const Screen screen = _program.GetWindow().GetScreen();
    const Vector2 place = _places[_finger];
    SDL_Event event = EventOfType(type);
    event.tfinger.fingerId = _finger;
    // Touch events hold fractions of the screen, with y from the top: 184 of 736 becomes 0.75.
    event.tfinger.x = place.x / static_cast<float>(screen.width);
    event.tfinger.y = 1 - place.y / static_cast<float>(screen.height);
    SDL_PushEvent(&event);
    Wait(1);
}

void InputSimulator::Drag(Vector2 from, Vector2 to, Uint8 button) {
    Mouse(SDL_MOUSEMOTION, from);
    Mouse(SDL_MOUSEBUTTONDOWN, from, button);
    if (from != to)
        Mouse(SDL_MOUSEMOTION, to);
    Mouse(SDL_MOUSEBUTTONUP, to, button);
}

void InputSimulator::Key(const std::string& name, bool isDown) {
    const int modifier = ModifierOf(name);
    // A pushed event doesn't change SDL's own modifier state, so it is set by hand, before the
    // event copies it.
    SDL_SetModState(static_cast<SDL_Keymod>(isDown ? SDL_GetModState() | modifier : SDL_GetModState() & ~modifier));
    SDL_Event event = EventOfType(isDown ? SDL_KEYDOWN : SDL_KEYUP);
    event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
    event.key.keysym.scancode = SDL_GetScancodeFromName(name.c_str());
    event.key.keysym.sym = SDL_GetKeyFromName(name.c_str());
    event.key.keysym.mod = static_cast<Uint16>(SDL_GetModState());
    SDL_PushEvent(&event);
    Wait(2);
}

void InputSimulator::Type(const std::string& text) {
    // In UTF-8, bytes of the form 10xxxxxx continue a letter, so the two bytes of "é" go out as
    // one event.
    const auto isWithinLetter = [](char unit) { return (static_cast<unsigned char>(unit) & 0xC0) == 0x80; };
    for (size_t begin = 0, end = 0; begin < text.size(); begin = end) {
        for (end = begin + 1; end < text.size() && isWithinLetter(text[end]);)
            ++end;
        SDL_Event event = EventOfType(SDL_TEXTINPUT);
        // copy() adds no final zero; the text ends because EventOfType has cleared the event.
        text.copy(event.text.text, end - begin, begin);
        SDL_PushEvent(&event);
        Wait(1);
    }
}

void InputSimulator::Press(ControllerControl control, int frames) {
    if (!_controller) {
        _controller.emplace();
        Wait(2);
    }
    for (int i = 0; i < frames; ++i) {
        _controller->SetInput(control);
        _controller->Update();
        Wait(1);
    }
    _controller->Reset();
    Wait(1);
}

void InputSimulator::PutDown(Vector2 pixel) {
    // Stored first, because Touch reads the place from here.
    _places[_finger] = pixel;
    if (_finger != 0)
        return Touch(SDL_FINGERDOWN);
    MoveMouse(pixel);
    Mouse(SDL_MOUSEBUTTONDOWN, pixel);
}

void InputSimulator::Glide(Vector2 to) {
    constexpr float Seconds = 0.4f;
    Vector2& place = _places[_finger];
    const Vector2 from = place;
    // At 24 frames per second, 0.4 s gives 9.6, cut to 9 steps; the last has the fraction 1 and so
    // ends at `to`. However slow the frames, one step is made.
    const int steps = std::max(1, static_cast<int>(Seconds / _frameSeconds));
    for (int step = 1; step <= steps; ++step) {
        place = from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps));
        if (_finger == 0)
            MoveMouse(place);
        else
            Touch(SDL_FINGERMOTION);
    }
}

void InputSimulator::Lift() {
    if (_finger == 0)
        Mouse(SDL_MOUSEBUTTONUP, _places[_finger]);
    else
        Touch(SDL_FINGERUP);
}

} // namespace warren
