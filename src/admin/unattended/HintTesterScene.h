#pragma once

#include "admin/unattended/HintTest.h"
#include "admin/unattended/UnattendedScene.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

// Tests hints, so that players don't pay for one that fails. Repeatedly fetches an untested hint from the backend,
// plays it, and reports the result.
class HintTesterScene final : public UnattendedScene {
public:
    // These options restrict which hints are tested. If several are set, only the first one counts.
    std::string levelIdOverride;
    std::string replayIdOverride;
    std::string hintType; // "author" or "player"

    int timeScale = 1;       // divides the waiting times between requests
    bool oneAndDone = false; // quits after one test

    // Reads "-levelIdOverride ID", "-replayIdOverride ID" (which means one test only), "-type TYPE" and "-timeScale N".
    void ReadCommandLine(const std::vector<std::string>& words);

    void OnCreate() override;
    void OnStart() override { StartRoutine(TestHints()); }

private:
    Routine TestHints();
    Routine RetryLogin();
    // Repeats the request until the backend accepts the result.
    Routine Submit(UserLevelReplay hint, HintTest test);
    std::string GetUntestedHintQuery() const;
};

} // namespace warren
