/*
 * Starts the game offscreen and lets a tool drive it frame by frame. Open builds the program, the
 * interface and the app in this order, since each is made from those before it. AwaitStart then
 * runs frames until the menu can be used, and Press may be called only after that, as it needs the
 * menu scene to exist.
 */
#include "offscreen/OffscreenGame.h"

#include "admin/Admin.h"
#include "app/Game.h"
#include "core/TransformExtensions.h"
#include "engine/Console.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Control.h"
#include "workshop/Workshop.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>
#include <utility>

namespace warren {

Result<OffscreenGame> OffscreenGame::Open(int width, int height, const App::Options& options) {
    // Shows only warnings and errors, which would be hard to find among hundreds of other lines.
    Console::SetLeastShown(Console::Severity::Warning);
    auto program = Program::Open({.title = "Warren", .width = width, .height = height, .isOffscreen = true});
    if (!program)
        return Failure{program.Error()};
    auto interface = Interface::Open(**program);
    if (!interface)
        return Failure{interface.Error()};
    OffscreenGame game{std::move(*program), std::move(*interface), nullptr};
    // The app is given references to the program and the interface. Both lie on the heap, so they
    // keep their address when `game` is moved to the caller.
    game.app = std::make_unique<App>(*game.program, *game.interface, options);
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
    // With a pause of 2 ms per frame, 5000 frames give a backend at least 10 seconds to respond.
    constexpr int Patience = 5000;
    for (int i = 0; i < Patience; ++i) {
        PulloutMenuScene* scene = program->GetScene().Find<PulloutMenuScene>();
        if (scene && !app->Transitioner().IsTransitioning())
            return scene;
        RunFrames(1);
    }
    return nullptr;
}

bool OffscreenGame::Press(const std::string& named) const {
    // Without a colon, find() gives npos, which min() cuts to the length, so the whole name is
    // compared.
    const size_t colon = std::min(named.find(':'), named.size());
    const SceneObject& canvas = program->GetScene().Find<PulloutMenuScene>()->GetCanvas().Owner();
    std::vector<Control*> controls;
    for (SceneObject* object : TransformExtensions::Descendants(canvas)) {
        auto* control = object->name == named.substr(0, colon) && object->IsActiveInHierarchy()
                            ? object->GetComponent<Control>()
                            : nullptr;
        if (control && control->IsInteractable())
            controls.push_back(control);
    }
    // For "save:2" the index is 2. Without a colon it is the last match; if nothing matched, 0 - 1
    // wraps to the largest size_t, and the check below returns false.
    const size_t index =
        colon < named.size() ? static_cast<size_t>(std::atoi(named.c_str() + colon + 1)) : controls.size() - 1;
    if (index >= controls.size())
        return false;
    controls[index]->OnSubmit();
    return true;
}

} // namespace warren
