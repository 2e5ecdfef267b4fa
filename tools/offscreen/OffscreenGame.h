#pragma once

#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"

#include <memory>
#include <string>

namespace warren {

class PulloutMenuScene;

// The whole game without a window, for programs that take pictures of it.
struct OffscreenGame {
    std::unique_ptr<Program> program;
    std::unique_ptr<Interface> interface;
    std::unique_ptr<App> app;

    static Result<OffscreenGame> Open(int width, int height, const App::Options& options = {});

    // With time for the backend to answer.
    void RunFrames(int count) const;

    // The first place where the player is; null when he gets nowhere.
    PulloutMenuScene* AwaitStart() const;

    // A control by its name: the topmost, or with "save:2" the third of that name from below. False when there is none.
    bool Press(const std::string& named) const;
};

} // namespace warren
