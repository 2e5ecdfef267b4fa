#include "offscreen/OffscreenGame.h"

#include "admin/Admin.h"
#include "app/Game.h"
#include "shell/menu/PulloutMenuScene.h"
#include "workshop/Workshop.h"

#include <chrono>
#include <thread>
#include <utility>

namespace warren {

Result<OffscreenGame> OffscreenGame::Open(int width, int height) {
    auto program = Program::Open({.title = "Warren", .width = width, .height = height, .isOffscreen = true});
    if (!program)
        return Failure{program.Error()};
    auto interface = Interface::Open(**program);
    if (!interface)
        return Failure{interface.Error()};
    OffscreenGame game{std::move(*program), std::move(*interface), nullptr};
    game.app = std::make_unique<App>(*game.program, *game.interface, App::Options{});
    AddGame(*game.app);
    AddWorkshop(*game.app);
    AddAdmin(*game.app);
    game.app->Begin();
    return game;
}

void OffscreenGame::RunFrames(int count) const {
    for (int i = 0; i < count; ++i) {
        program->RunFrame(MainLoop::FixedDelta);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
}

PulloutMenuScene* OffscreenGame::AwaitStart() const {
    constexpr int Patience = 5000;
    for (int i = 0; i < Patience; ++i) {
        PulloutMenuScene* scene = program->GetScene().Find<PulloutMenuScene>();
        if (scene && !app->Transitioner().IsTransitioning())
            return scene;
        RunFrames(1);
    }
    return nullptr;
}

} // namespace warren
