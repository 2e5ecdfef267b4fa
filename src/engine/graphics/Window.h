#pragma once

#include "engine/Result.h"
#include "engine/Screen.h"
#include "engine/graphics/Image.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct SDL_Window;
union SDL_Event;

namespace warren {

struct ScreenMode {
    int width = 0;
    int height = 0;
    int refreshRate = 0;
};

// The game's window, with a current OpenGL context. There can be only one at a time.
//
// An offscreen window needs no display. It draws the same pixels into memory, so that tests can run anywhere.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1280; // in points; if the size doesn't fit on the screen, the window is maximised
        int height = 720;
        bool isOffscreen = false;
        Image icon = {};
    };

    static Result<std::unique_ptr<Window>> Open(const Options& options);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    ~Window();

    // Receives all events in their order, usually to pass them to InputDevices.
    std::function<void(const SDL_Event&)> onEvent;

    // Handles the events since the last call. Returns false once the player wants to quit.
    bool HandleEvents();
    void Present();
    static void SetVSync(bool isOn); // on by default

    // The size in pixels. A high-density display has several pixels per point.
    int Width() const;
    int Height() const;
    float PixelsPerPoint() const;
    Screen GetScreen() const;

    // Time between two frames of the window's display, in seconds.
    float RefreshSeconds() const;

    // Restores the window if it is minimised, and brings it to the front.
    void Raise();
    bool IsMinimized() const;

    bool IsOffscreen() const { return _isOffscreen; }
    bool IsFullScreen() const;
    void SetFullScreen(bool isFullScreen);

    // The resolutions that the window's display supports, the largest first.
    std::vector<ScreenMode> ScreenModes() const;
    // Sets the display's resolution in full-screen mode, and the window's size otherwise. Until this is called,
    // full-screen mode keeps the display's resolution.
    void SetResolution(const ScreenMode& resolution);

private:
    Window() = default;

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    bool _isOffscreen = false;
    bool _wasMaximized = false; // whether the window was maximised before it switched to full-screen mode
    std::optional<ScreenMode> _resolution;
};

} // namespace warren
