#include "admin/unattended/LevelMigratorScene.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/Logger.h"
#include "engine/SceneObject.h"
#include "level/LevelDefinition.h"
#include "level/SavedLook.h"

namespace warren {

void LevelMigratorScene::OnCreate() {
    UnattendedScene::OnCreate();
    _levelManager = &Owner().AddComponent<ZBPRemoteLevelManager>();
}

Routine LevelMigratorScene::Migrate() {
    constexpr int NotFound = 404;
    if (const auto failure = co_await Login())
        co_return Fail(LoginFailed, "Failed to login: " + MessageOf(*failure));
    for (std::string lastId;;) {
        const auto next = co_await _levelManager->GetLevelToMigrate(this);
        if (next.failure && next.failure->statusCode == NotFound)
            break;
        if (!next.success)
            co_return Fail(GetFailed, "Failed to get level migrate: " + MessageOf(*next.failure));
        Level level = next.success->responseObject;
        if (level.id == std::exchange(lastId, level.id))
            co_return Fail(UpdateFailed, "Failed to update level: " + level.name + " comes again");

        const auto definition = level.LoadLevelDefinition();
        if (!definition)
            co_return Fail(UpdateFailed, "Failed to update level: " + definition.Error());
        ForgetSavedLook(**definition);
        level.definitionHash = (*definition)->GetHashCode();
        if (level.validation)
            level.validation->definitionHash = level.definitionHash;
        const auto update = co_await _levelManager->UpdateLevel(level, {"definitionHash", "validation"}, this);
        if (!update.success)
            co_return Fail(UpdateFailed, "Failed to update level: " + MessageOf(*update.failure));
        LogInfo(*this, "Migrated " + level.name);
    }
    LogInfo(*this, "Migration complete");
    exitCode = Complete;
}

void LevelMigratorScene::Fail(ExitCode code, const std::string& message) {
    LogError(*this, message);
    exitCode = code;
}

} // namespace warren
