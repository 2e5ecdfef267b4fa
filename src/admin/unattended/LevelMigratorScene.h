#pragma once

#include "admin/unattended/UnattendedScene.h"

namespace warren {

class ZBPRemoteLevelManager;
class ZBPRemoteReferenceDataManager;
struct Level;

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
    Task<std::optional<RequestFailureInfo>> LearnThings();
    bool Rehash(Level& level) const;
    void Fail(ExitCode code, const std::string& message);

    ZBPRemoteLevelManager* _levelManager = nullptr;
    ZBPRemoteReferenceDataManager* _referenceData = nullptr;
};

} // namespace warren
