#pragma once

#include "engine/MainLoop.h"
#include "presentation/GameWindow.h"
#include "presentation/LevelStage.h"

#include <filesystem>

namespace warren {

// Takes pictures of a whole level, without a display.
class Camera {
public:
    static Result<std::unique_ptr<Camera>> SetUp(LevelGame& game);

    void BeginLevel() { _stage->BeginLevel(); }

    // Advances the game and its display by one tick.
    void Tick() { _loop->RunFrame(MainLoop::FixedDelta); }

    [[nodiscard]] std::optional<Failure> TakePicture(const std::filesystem::path& file);

private:
    explicit Camera(GameWindow window) : _window(std::move(window)) {}

    GameWindow _window;
    std::unique_ptr<LevelStage> _stage;
    std::unique_ptr<MainLoop> _loop;
};

} // namespace warren
