#pragma once

#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"

#include <memory>
#include <string>

namespace warren {

class PulloutMenuScene;

// The whole game without a window, for tools that take pictures of it.
struct OffscreenGame {
    std::unique_ptr<Program> program;
    std::unique_ptr<Interface> interface;
    std::unique_ptr<App> app;

    static Result<OffscreenGame> Open(int width, int height, const App::Options& options = {});

    // Pauses between frames, so that the backend can respond.
    void RunFrames(int count) const;

    // Runs the game until the player can act in the first scene. Null if that takes too long.
    PulloutMenuScene* AwaitStart() const;

    // Presses a control by its name. If several have this name, presses the last one, or the third one for "save:2".
    // Returns false if there is none.
    bool Press(const std::string& named) const;
};

} // namespace warren
