#pragma once

#include "admin/unattended/HintTest.h"
#include "admin/unattended/UnattendedScene.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// Sees to it that players pay for no hint that fails: asks the backend for one that hasn't been tested yet, plays it,
// and tells what became of it, again and again.
class HintTesterScene final : public UnattendedScene {
public:
    // Narrow the choice, the first before the others.
    std::string levelIdOverride;
    std::string replayIdOverride;
    std::string hintType; // "author" or "player"

    int timeScale = 1;       // its waits are so many times shorter; a hint takes no time
    bool oneAndDone = false; // quits after one test

    // "-levelIdOverride ID", "-replayIdOverride ID", which means one test only, "-type TYPE" and "-timeScale N".
    void ReadCommandLine(const std::vector<std::string>& words);

    void OnCreate() override;
    void OnStart() override { StartRoutine(TestHints()); }

private:
    Routine TestHints();
    Routine LoginAtLast();
    // Until the backend accepts the result.
    Routine Submit(UserLevelReplay hint, HintTest test);
    std::string GetUntestedHintQuery() const;
};

} // namespace warren
