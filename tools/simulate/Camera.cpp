#include "Camera.h"

namespace warren {

namespace {

constexpr int Width = 1280;
constexpr int Height = 720;

} // namespace

Result<std::unique_ptr<Camera>> Camera::SetUp(HeadlessGame& game) {
    auto camera = std::make_unique<Camera>();
    Result<std::unique_ptr<Window>> window = Window::Open({.title = "simulate", .isOffscreen = true});
    if (!window)
        return Failure{window.Error()};
    camera->_window = std::move(*window);
    Result<std::unique_ptr<Media>> media = Media::Load();
    if (!media)
        return Failure{media.Error()};
    camera->_media = std::move(*media);
    Result<std::unique_ptr<Renderer>> renderer = Renderer::Create(camera->_media->Sprites().Pages());
    if (!renderer)
        return Failure{renderer.Error()};
    camera->_renderer = std::move(*renderer);
    camera->_stage = std::make_unique<LevelStage>(game, *camera->_media);
    return camera;
}

std::optional<Failure> Camera::TakePicture(const std::filesystem::path& file) {
    const RenderTexture picture(Width, Height);
    _stage->DrawWholeLevel(*_renderer, picture);
    return WritePng(file, picture.Read());
}

} // namespace warren
