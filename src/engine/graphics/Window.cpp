#include "engine/graphics/Window.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <epoxy/gl.h>
#include <utility>

namespace warren {

namespace {

Failure SdlFailure(const std::string& what) {
    return {what + ": " + SDL_GetError()};
}

struct DrawingVersion {
    int profile;
    int major;
    int minor;
};

// The OpenGL versions that the game can use. It tries them in this order, because some older devices only support the
// second one.
constexpr DrawingVersion Versions[] = {{SDL_GL_CONTEXT_PROFILE_CORE, 3, 3}, {SDL_GL_CONTEXT_PROFILE_ES, 3, 0}};

bool DrawsOffscreen() {
    return std::string(SDL_GetCurrentVideoDriver()) == "offscreen";
}

// Approximate height of a title bar and borders, in pixels. The real one isn't known before the window is shown.
constexpr int Frame = 40;

// The window's size. If the wanted size doesn't fit on the screen, the window is maximised, and this is its size when
// the player restores it.
struct Place {
    int width;
    int height;
    bool isWholeScreen;
};

Place FindPlace(int display, int width, int height) {
    SDL_Rect room;
    if (DrawsOffscreen() || SDL_GetDisplayUsableBounds(display, &room) != 0)
        return {width, height, false};
    const Place place{std::min(width, room.w), std::min(height, room.h - Frame), false};
    return {place.width, place.height, place.width < width || place.height < height};
}

void SetIcon(SDL_Window* window, const Image& icon) {
    std::vector<Pixel> pixels = StraightPixels(icon);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), icon.width, icon.height, 32,
                                                              icon.width * int(sizeof(Pixel)), SDL_PIXELFORMAT_RGBA32);
    if (surface)
        SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

} // namespace

Result<std::unique_ptr<Window>> Window::Open(const Options& options) {
    if (options.isOffscreen)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return Failure{"there is no display"};

    std::unique_ptr<Window> window(new Window);
    window->_isOffscreen = DrawsOffscreen();
    // Fails if SDL has switched to offscreen drawing by itself: the player would hear the game, but not see it.
    const bool wasAskedFor = options.isOffscreen || SDL_getenv("SDL_VIDEODRIVER");
    if (window->_isOffscreen && !wasAskedFor)
        return Failure{"there is no display"};
    SDL_StopTextInput(); // SDL starts with text input enabled, and an input method would then swallow all key presses
    const Place place = FindPlace(0, options.width, options.height);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (place.isWholeScreen ? SDL_WINDOW_MAXIMIZED : 0);
    for (const DrawingVersion& version : Versions) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, version.profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, version.major);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, version.minor);
        window->_window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                           place.width, place.height, flags);
        if (!window->_window)
            continue;
        window->_context = SDL_GL_CreateContext(window->_window);
        if (window->_context)
            break;
        SDL_DestroyWindow(window->_window);
        window->_window = nullptr;
    }
    if (!window->_context)
        return SdlFailure("OpenGL 3.3 or OpenGL ES 3.0 is needed");
    SetVSync(true);
    if (!options.icon.pixels.empty())
        SetIcon(window->_window, options.icon);
    return window;
}

Window::~Window() {
    if (_context)
        SDL_GL_DeleteContext(_context);
    if (_window)
        SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::HandleEvents() {
    bool isOpen = true;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT)
            isOpen = false;
        if (onEvent)
            onEvent(event);
    }
    return isOpen;
}

void Window::Present() {
    SDL_GL_SwapWindow(_window);
    if (_isOffscreen)
        glFinish(); // waits, because without a display nothing else limits the number of queued frames
}

void Window::SetVSync(bool isOn) {
    SDL_GL_SetSwapInterval(isOn ? 1 : 0);
}

int Window::Width() const {
    int width = 0;
    SDL_GL_GetDrawableSize(_window, &width, nullptr);
    return width;
}

int Window::Height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(_window, nullptr, &height);
    return height;
}

float Window::PixelsPerPoint() const {
    int points = 0;
    SDL_GetWindowSize(_window, &points, nullptr);
    return points > 0 ? static_cast<float>(Width()) / static_cast<float>(points) : 1;
}

Screen Window::GetScreen() const {
    Screen screen{.width = Width(), .height = Height(), .pixelsPerPoint = PixelsPerPoint()};
    float dotsPerInch = 0;
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(_window), &dotsPerInch, nullptr, nullptr) == 0 && dotsPerInch > 0)
        screen.dotsPerInch = dotsPerInch;
    return screen;
}

float Window::RefreshSeconds() const {
    constexpr int Usual = 60;
    SDL_DisplayMode mode{};
    const bool isKnown = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window), &mode) == 0;
    return 1.f / static_cast<float>(isKnown && mode.refresh_rate > 0 ? mode.refresh_rate : Usual);
}

void Window::Raise() {
    if (IsMinimized())
        SDL_RestoreWindow(_window);
    SDL_RaiseWindow(_window);
}

bool Window::IsMinimized() const {
    return (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED) != 0;
}

bool Window::IsFullScreen() const {
    return (SDL_GetWindowFlags(_window) & SDL_WINDOW_FULLSCREEN_DESKTOP) != 0;
}

void Window::SetFullScreen(bool isFullScreen) {
    if (!isFullScreen) {
        SDL_SetWindowFullscreen(_window, 0);
        bool isMaximized = std::exchange(_wasMaximized, false);
        if (_resolution && !isMaximized) {
            const Place place = FindPlace(SDL_GetWindowDisplayIndex(_window), _resolution->width, _resolution->height);
            SDL_RestoreWindow(_window); // otherwise only the drawing area of a maximised window would change
            SDL_SetWindowSize(_window, place.width, place.height);
            isMaximized = place.isWholeScreen;
        }
        if (isMaximized)
            SDL_MaximizeWindow(_window);
        return;
    }
    if (!IsFullScreen())
        _wasMaximized = (SDL_GetWindowFlags(_window) & SDL_WINDOW_MAXIMIZED) != 0;
    SDL_DisplayMode mode{};
    if (_resolution) {
        const SDL_DisplayMode wished{0, _resolution->width, _resolution->height, _resolution->refreshRate, nullptr};
        const bool isKnown = SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(_window), &wished, &mode) != nullptr;
        if (isKnown && SDL_SetWindowDisplayMode(_window, &mode) == 0 &&
            SDL_SetWindowFullscreen(_window, SDL_WINDOW_FULLSCREEN) == 0)
            return;
    }
    SDL_SetWindowFullscreen(_window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

std::vector<ScreenMode> Window::ScreenModes() const {
    const int display = SDL_GetWindowDisplayIndex(_window);
    std::vector<ScreenMode> modes;
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
        SDL_DisplayMode mode{};
        if (SDL_GetDisplayMode(display, i, &mode) == 0 && mode.w > 0)
            modes.push_back({mode.w, mode.h, mode.refresh_rate});
    }
    // If the desktop lists only the display's current size, adds common smaller sizes, which the window can use.
    const auto isWhole = [&modes](const ScreenMode& mode) { return mode.width == modes.front().width; };
    if (!modes.empty() && std::ranges::all_of(modes, isWhole)) {
        const ScreenMode whole = modes.front();
        for (const ScreenMode& usual : {ScreenMode{1920, 1080, 0}, {1600, 900, 0}, {1280, 720, 0}, {960, 540, 0}}) {
            if (usual.width < whole.width && usual.height < whole.height)
                modes.push_back(usual);
        }
    }
    return modes;
}

void Window::SetResolution(const ScreenMode& resolution) {
    _resolution = resolution;
    SetFullScreen(IsFullScreen());
}

} // namespace warren
