/*
 * Draws a whole level into a PNG file by means of an off-screen window. SetUp opens the window
 * first, because the stage needs its media, and TakePicture later draws the stage with the same
 * window's renderer.
 */
#include "Camera.h"

namespace warren {

namespace {

constexpr int Width = 1280;
constexpr int Height = 720;

} // namespace

Result<std::unique_ptr<Camera>> Camera::SetUp(LevelGame& game) {
    Result<GameWindow> window = GameWindow::Open({.title = "simulate", .isOffscreen = true});
    if (!window)
        return Failure{window.Error()};
    std::unique_ptr<Camera> camera(new Camera(std::move(*window)));
    camera->_stage = std::make_unique<LevelStage>(game, *camera->_window.media);
    camera->_loop = std::make_unique<MainLoop>(game.GetScene());
    return camera;
}

std::optional<Failure> Camera::TakePicture(const std::filesystem::path& file) {
    // Has its own size, so the picture doesn't depend on the window's.
    const RenderTexture picture(Width, Height);
    _stage->DrawWholeLevel(*_window.renderer, picture);
    return WritePng(file, picture.Read());
}

} // namespace warren
