#include "builder/UnsavedEdits.h"

#include "backend/FileManager.h"
#include "backend/Worker.h"
#include "builder/BuilderManager.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"

#include <utility>

namespace warren {

UnsavedEdits::UnsavedEdits(BuilderManager& manager)
    : _manager(manager), _changes(manager.onChange.Add([this] { _isOld = true; })),
      _isOwn(manager.CanUndo() || manager.CanRedo()), _savedHash(manager.Context().savedHash) {}

UnsavedEdits::~UnsavedEdits() {
    if (_isOld && _manager.HasChanges())
        Write();
}

// None for an id that can't be the name of a file.
std::optional<std::filesystem::path> UnsavedEdits::File() const {
    return Files::Below(DataFolder::Path() / "unsaved_levels", _manager.Context().level->id);
}

Result<std::optional<Level>> UnsavedEdits::Find() {
    const auto file = File();
    std::error_code error;
    if (!file || !std::filesystem::exists(*file, error))
        return std::optional<Level>();
    const Result<std::string> text = FileManager::LoadFile(*file);
    Result<Level> level =
        text ? Encryption::DecryptToObject<Level>(*text, Encryption::LevelKey()) : Failure{text.Error()};
    if (level && level->definitionHash == _manager.Context().savedHash) {
        Forget(); // a win has saved them, and he hasn't been here since
        return std::optional<Level>();
    }
    if (level)
        return std::optional(std::move(*level));

    std::filesystem::path newName;
    error = Files::SetAside(*file, newName);
    LogError(*this, "Unsaved edits can't be read: " + level.Error() + ". " +
                        (error ? error.message() : "They are now in " + newName.string()));
    return Failure{level.Error()};
}

bool UnsavedEdits::Restore(const Level& unsaved) {
    const auto definition = unsaved.LoadLevelDefinition();
    if (definition)
        _manager.TakeOver(**definition);
    return bool(definition);
}

void UnsavedEdits::Forget() {
    _isOld = false;
    if (const auto file = File()) {
        Run([file = *file] {
            std::error_code error;
            std::filesystem::remove(file, error);
            return error;
        });
    }
}

void UnsavedEdits::Update() {
    const std::optional<int32_t> savedHash = _manager.Context().savedHash;
    if (std::exchange(_savedHash, savedHash) != savedHash)
        _isOld = true;
    if (!_isOld || IsWriting())
        return;
    _isOld = false;
    if (_manager.HasChanges())
        Write();
    else if (_isOwn)
        Forget();
}

bool UnsavedEdits::IsWriting() {
    if (!_writing || !_writing->IsDone())
        return _writing.has_value();
    if (const std::error_code error = _writing->Result())
        LogWarning(*this, "Unsaved edits can't be kept: " + error.message());
    _writing.reset();
    return false;
}

void UnsavedEdits::Write() {
    const auto file = File();
    if (!file)
        return;
    _isOwn = true;
    Level level = *_manager.Context().level;
    level.StoreLevelDefinition(_manager.Definition());
    Run([file = *file, level = std::move(level)] {
        return Files::Write(file, Encryption::EncryptObject(level, Encryption::LevelKey()) + '\n');
    });
}

void UnsavedEdits::Run(std::function<std::error_code()> job) {
    _writing = Worker::Instance().Run<std::error_code>(std::move(job));
}

} // namespace warren
