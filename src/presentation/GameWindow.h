#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Window.h"
#include "presentation/Media.h"

#include <memory>

namespace warren {

// All that it takes to show something. Whatever draws with it must be gone before it.
struct GameWindow {
    std::unique_ptr<Window> window;
    std::unique_ptr<Media> media;
    std::unique_ptr<Renderer> renderer;

    static Result<GameWindow> Open(const Window::Options& options);
};

} // namespace warren
