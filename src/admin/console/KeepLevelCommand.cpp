/*
 * Saves the level of the current gameplay scene under a file name derived from its id, then shows
 * a link for building it, or an error.
 */
#include "admin/console/KeepLevelCommand.h"

#include "backend/AppConfig.h"
#include "backend/LevelFileManager.h"
#include "engine/Scene.h"
#include "shell/Toast.h"
#include "shell/levels/GameplayScene.h"

namespace warren {

void KeepLevelCommand::HandleCommand(const std::string&, const std::vector<std::string>&) {
    const auto* scene = GetScene().Find<GameplayScene>();
    // Without a gameplay scene there is no file name, so the condition below never reaches the
    // null scene.
    const auto file = scene ? LevelFileManager::LevelFileName(scene->LevelId()) : std::nullopt;
    if (file && LevelFileManager::Save(*scene->GetLevel(), *file))
        Toast::DisplaySuccessText(AppConfig::Instance().url.deepLinkScheme + "build/" + scene->LevelId());
    else
        Toast::DisplayError("Errors/UNKNOWN");
}

} // namespace warren
