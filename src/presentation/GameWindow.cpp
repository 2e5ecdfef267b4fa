/*
 * Opens the window, loads the media and creates the renderer, and stops at the first step that
 * fails.
 */
#include "presentation/GameWindow.h"

#include "engine/graphics/SpriteCache.h"

#include <utility>

namespace warren {

Result<GameWindow> GameWindow::Open(const Window::Options& options) {
    Result<std::unique_ptr<Window>> window = Window::Open(options);
    if (!window)
        return Failure{window.Error()};
    Result<std::unique_ptr<Media>> media = Media::Load();
    if (!media)
        return Failure{media.Error()};
    // Comes after the media, because the renderer is made from their sprite pages. An early return
    // releases what was opened before.
    Result<std::unique_ptr<Renderer>> renderer = Renderer::Create((*media)->Sprites().Pages());
    if (!renderer)
        return Failure{renderer.Error()};
    return GameWindow{std::move(*window), std::move(*media), std::move(*renderer)};
}

} // namespace warren
