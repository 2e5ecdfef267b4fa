#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Window.h"
#include "presentation/Media.h"

#include <memory>

namespace warren {

// A window, and everything that is needed to draw in it. Objects that draw with it must be destroyed first.
struct GameWindow {
    std::unique_ptr<Window> window;
    std::unique_ptr<Media> media;
    std::unique_ptr<Renderer> renderer;

    static Result<GameWindow> Open(const Window::Options& options);
};

} // namespace warren
