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

// The window of the game, with a current OpenGL context. There is one at a time.
//
// One that is offscreen needs no display: it draws into memory, byte for byte the same, so that everything can be
// tested anywhere.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1280; // what has no room on its screen fills it
        int height = 720;
        bool isOffscreen = false;
        Image icon = {};
    };

    static Result<std::unique_ptr<Window>> Open(const Options& options);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    ~Window();

    // For whoever reads devices, in the order in which things happened.
    std::function<void(const SDL_Event&)> onEvent;

    // Since the last call. False once the player wants to leave.
    bool HandleEvents();
    void Present();
    static void SetVSync(bool isOn); // on at first

    // In pixels; a dense screen has several to a point.
    int Width() const;
    int Height() const;
    float PixelsPerPoint() const;
    Screen GetScreen() const;

    // Between two pictures of the display it is on.
    float RefreshSeconds() const;

    // In front of all others.
    void Raise();
    // Nobody sees it then.
    bool IsMinimized() const;

    bool IsOffscreen() const { return _isOffscreen; }
    bool IsFullScreen() const;
    void SetFullScreen(bool isFullScreen);

    // What its display can show, the largest first.
    std::vector<ScreenMode> ScreenModes() const;
    // Of the window, or of the whole screen while that is full. Until it is told, a full screen stays as it is.
    void SetResolution(const ScreenMode& resolution);

private:
    Window() = default;

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    bool _isOffscreen = false;
    bool _wasMaximized = false; // before it became full
    std::optional<ScreenMode> _resolution;
};

} // namespace warren
