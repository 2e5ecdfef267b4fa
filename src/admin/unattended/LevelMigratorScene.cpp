/*
 * Asks the backend for one level at a time, calculates its hash anew and sends it back, until the
 * backend has none left. The object types have to be loaded before the first level, since they
 * influence the hash. Any failed request ends the run with its own exit code, but a level that
 * can't be read doesn't.
 */
#include "admin/unattended/LevelMigratorScene.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "core/Logger.h"
#include "engine/SceneObject.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "level/SavedLook.h"

namespace warren {

void LevelMigratorScene::OnCreate() {
    UnattendedScene::OnCreate();
    _levelManager = &Owner().AddComponent<ZBPRemoteLevelManager>();
    _referenceData = &Owner().AddComponent<ZBPRemoteReferenceDataManager>();
}

// Loads the types of all objects, because they count in the hash. Includes drafts, because some levels contain objects
// that aren't published yet.
Task<std::optional<RequestFailureInfo>> LevelMigratorScene::LoadObjectTypes() {
    const auto drafts = co_await _referenceData->GetBuilderItemsTest(this);
    // Copied before the published types are fetched. What is missing from the list after that is
    // added again, so a published type takes precedence over a draft of it.
    std::vector<LocalBuilderItemManager::Item> prepared = LocalBuilderItemManager::BuilderItems();
    const auto published = co_await _referenceData->GetReferenceData(this);
    for (const LocalBuilderItemManager::Item& item : prepared)
        LocalBuilderItemManager::AddBuilderItemIfMissing(*item);
    // Both requests are made even if the first fails, and the failure of the drafts is reported
    // first.
    co_return drafts.failure ? drafts.failure : published.failure;
}

// Returns false if the content can't be read. Then the hash stays as it is.
bool LevelMigratorScene::Rehash(Level& level) const {
    const auto definition = level.LoadLevelDefinition();
    if (!definition) {
        LogError(*this, "Left as it is: " + level.name + ": " + definition.Error());
        return false;
    }
    ForgetSavedLook(**definition);
    // Asked before the hash changes, because the validation carries a hash of its own. If both
    // were A, both become B. If the validation has another hash, it keeps it, and the level stays
    // unvalidated.
    const bool isValidated = level.IsValidated(); // false if the level was changed after it had been won
    level.definitionHash = (*definition)->GetHashCode();
    if (isValidated)
        level.validation->definitionHash = level.definitionHash;
    return true;
}

Routine LevelMigratorScene::Migrate() {
    if (const auto failure = co_await Login())
        co_return Fail(LoginFailed, "Failed to login: " + MessageOf(*failure));
    if (const auto failure = co_await LoadObjectTypes())
        co_return Fail(GetFailed, "Failed to get level migrate: " + MessageOf(*failure));
    for (std::string lastId;;) {
        const auto next = co_await _levelManager->GetLevelToMigrate(this);
        // The regular end of the loop, not an error.
        if (next.failure && next.failure->IsGone())
            break;
        if (!next.success)
            co_return Fail(GetFailed, "Failed to get level migrate: " + MessageOf(*next.failure));
        Level level = next.success->responseObject;
        // `exchange` returns the previous ID and stores the new one. The same level twice in a row
        // means that its update had no effect, and without this check the loop might never end.
        if (level.id == std::exchange(lastId, level.id))
            co_return Fail(UpdateFailed, "Failed to update level: " + level.name + " comes again");

        const bool isRead = Rehash(level);
        // A level that couldn't be read is sent too, with its old hash, and just isn't logged as
        // migrated.
        const auto update = co_await _levelManager->UpdateLevel(level, {"definitionHash", "validation"}, this);
        if (!update.success)
            co_return Fail(UpdateFailed, "Failed to update level: " + MessageOf(*update.failure));
        if (isRead)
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
