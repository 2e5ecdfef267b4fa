#pragma once

#include "admin/unattended/UnattendedScene.h"

namespace warren {

class ZBPRemoteLevelManager;

// Gives all levels that an older version has hashed the hash of this one, so that what players have of them stays true.
//
// Its exit code tells a script how that went.
class LevelMigratorScene final : public UnattendedScene {
public:
    enum ExitCode { Complete = 0, LoginFailed = 1, GetFailed = 2, UpdateFailed = 3 };

    void OnCreate() override;
    void OnStart() override { StartRoutine(Migrate()); }

private:
    Routine Migrate();
    void Fail(ExitCode code, const std::string& message);

    ZBPRemoteLevelManager* _levelManager = nullptr;
};

} // namespace warren
