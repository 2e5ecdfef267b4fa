#pragma once

#include "admin/unattended/UnattendedScene.h"

namespace warren {

class ZBPRemoteLevelManager;
class ZBPRemoteReferenceDataManager;
struct Level;

// Recalculates the hashes of all levels that an older version has saved, so that players' records for them stay valid.
//
// The exit code tells a script whether that has worked.
class LevelMigratorScene final : public UnattendedScene {
public:
    enum ExitCode { Complete = 0, LoginFailed = 1, GetFailed = 2, UpdateFailed = 3 };

    void OnCreate() override;
    void OnStart() override { StartRoutine(Migrate()); }

private:
    Routine Migrate();
    Task<std::optional<RequestFailureInfo>> LoadObjectTypes();
    bool Rehash(Level& level) const;
    void Fail(ExitCode code, const std::string& message);

    ZBPRemoteLevelManager* _levelManager = nullptr;
    ZBPRemoteReferenceDataManager* _referenceData = nullptr;
};

} // namespace warren
