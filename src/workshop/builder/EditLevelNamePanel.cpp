/*
 * Renames a level through an EditFieldPanel that it adds to its own object. A submitted name is
 * trimmed, the panel closes, and a coroutine writes the new name into the shared Level before it
 * is stored. With a file set, storing means rewriting that file; without one, the backend is
 * asked, and a refusal brings back the old name and the panel. SetLevel must come before Display
 * or Submit, which read the level's name.
 */
#include "workshop/builder/EditLevelNamePanel.h"

#include "backend/LevelFileManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/StringExtensions.h"
#include "level/Level.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/TextField.h"
#include "ui/panels/DisplayPanel.h"
#include "workshop/builder/EditFieldPanel.h"

#include <optional>
#include <system_error>
#include <utility>

namespace warren {

namespace {

constexpr int EditLevelNameLayer = 2;

} // namespace

void EditLevelNamePanel::OnCreate() {
    _editFieldPanel = &Owner().AddComponent<EditFieldPanel>();
    _editFieldPanel->keyListenerLayer = EditLevelNameLayer;
    _editFieldPanel->onSubmit.AddForever([this](const std::string& name) { Submit(name); });
}

void EditLevelNamePanel::SetLevel(std::shared_ptr<Level> level) {
    _level = std::move(level);
    _editFieldPanel->InputField().SetText(_level->name);
}

void EditLevelNamePanel::Display() {
    _editFieldPanel->InputField().SetText(_level->name);
    _editFieldPanel->Display();
}

void EditLevelNamePanel::Dismiss() {
    _editFieldPanel->Dismiss();
}

// Spaces alone count as empty and leave the panel open. An unchanged name closes it without
// storing anything.
void EditLevelNamePanel::Submit(const std::string& levelName) {
    std::string name = StringExtensions::Trim(levelName);
    if (name.empty())
        return;
    _editFieldPanel->Dismiss();
    if (name != _level->name)
        StartRoutine(Rename(std::move(name)));
}

void EditLevelNamePanel::SubmitIfOpen() {
    if (_editFieldPanel->Panel().IsDisplayedOrDisplaying())
        Submit(_editFieldPanel->InputField().Text());
}

// Changes only the name in the level's file, and doesn't save other edits. A level that has no file yet is saved later,
// with its name.
void EditLevelNamePanel::SaveNameInFile() const {
    std::error_code error;
    if (!std::filesystem::exists(file, error))
        return;
    std::optional<Level> kept = LevelFileManager::Load(file);
    if (kept)
        kept->name = _level->name;
    // If loading fails, nothing is written, and the new name stays in memory only.
    if (kept && LevelFileManager::Save(*kept, file))
        Toast::DisplaySuccess("LEVEL_NAME_SAVED");
    else
        Toast::DisplayError(kept ? "Errors/NOT_KEPT" : "Errors/UNKNOWN");
}

Routine EditLevelNamePanel::Rename(std::string levelName) {
    // Keeps this level alive while waiting for the backend, and lets a rollback reach it even if
    // SetLevel has switched to another.
    const std::shared_ptr<Level> level = _level;
    const std::string former = std::exchange(level->name, std::move(levelName));
    onRenamed.Raise();
    if (!file.empty()) {
        SaveNameInFile();
        co_return;
    }
    App& app = AppOf(*this);
    ActivityView::Guard busy = app.DisplayActivityView();
    const auto result = co_await app.Client<ZBPRemoteLevelManager>().UpdateLevelName(*level, this);
    busy.End();
    if (result.success) {
        Toast::DisplaySuccess("LEVEL_NAME_SAVED");
        co_return;
    }
    // Display fills the field with the restored name, so the refused one is kept here and put back
    // afterwards for the player to correct.
    const std::string refused = std::exchange(level->name, former);
    onRenamed.Raise();
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Display();
    _editFieldPanel->InputField().SetText(refused);
}

} // namespace warren
