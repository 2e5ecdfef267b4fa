#include "builder/UnsavedEdits.h"

#include "backend/FileManager.h"
#include "backend/Worker.h"
#include "builder/BuilderContext.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"

#include <utility>

namespace warren {

namespace {

std::filesystem::path Folder() {
    return DataFolder::Path() / "unsaved_levels";
}

} // namespace

UnsavedEdits::~UnsavedEdits() {
    if (isGivenUp)
        Forget();
}

// None for an id that can't be the name of a file.
std::optional<std::filesystem::path> UnsavedEdits::File() const {
    return Files::Below(Folder(), _visit.level->id);
}

Result<std::optional<UnsavedEdits::Kept>> UnsavedEdits::Find() {
    Worker::Instance().Await(); // the visit before may just have thrown them away
    const auto file = File();
    std::error_code error;
    if (_isOwn || !file || !std::filesystem::exists(*file, error)) {
        _isOwn = true;
        return std::optional<Kept>();
    }
    const Result<std::string> text = FileManager::LoadFile(*file);
    Result<Kept> level =
        text ? Encryption::DecryptToObject<Kept>(*text, Encryption::LevelKey()) : Failure{text.Error()};
    if (level && level->definitionHash == _visit.definition->GetHashCode()) {
        Forget(); // a win has saved them, and he hasn't been here since
        return std::optional<Kept>();
    }
    if (level)
        return std::optional(std::move(*level));

    std::filesystem::path newName;
    error = Files::SetAside(*file, newName);
    LogError(*this, "Unsaved edits can't be read: " + level.Error() + ". " +
                        (error ? error.message() : "They are now in " + newName.string()));
    return Failure{level.Error()};
}

void UnsavedEdits::OnChange() {
    _isOld = true;
    isGivenUp = false;
}

void UnsavedEdits::Update() {
    if (_isOld && !IsWriting())
        Keep();
}

void UnsavedEdits::Keep() {
    const auto file = File();
    if (!std::exchange(_isOld, false) || !file)
        return;
    if (!_visit.HasChanges()) {
        if (_isOwn)
            Forget();
        return;
    }
    _isOwn = true;
    Kept level{*_visit.level, _visit.StoredHashes()};
    level.StoreLevelDefinition(*_visit.definition);
    Run([file = *file, level = std::move(level)] {
        return Files::Write(file, Encryption::EncryptObject(level, Encryption::LevelKey()) + '\n');
    });
}

void UnsavedEdits::Forget() {
    _isOld = false;
    _isOwn = true;
    if (const auto file = File()) {
        Run([file = *file] {
            std::error_code error;
            std::filesystem::remove(file, error);
            return error;
        });
    }
}

std::vector<std::string> UnsavedEdits::LevelIds() {
    Worker::Instance().Await();
    std::vector<std::string> ids;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(Folder(), none))
        ids.push_back(file.path().filename().string());
    return ids;
}

bool UnsavedEdits::IsWriting() {
    if (!_writing || !_writing->IsDone())
        return _writing.has_value();
    if (const std::error_code error = _writing->Result())
        LogWarning(*this, "Unsaved edits can't be kept: " + error.message());
    _writing.reset();
    return false;
}

void UnsavedEdits::Run(std::function<std::error_code()> job) {
    _writing = Worker::Instance().Run<std::error_code>(std::move(job));
}

template<> Record<UnsavedEdits::Kept> Describe() {
    return {
        RecordOf<Level>(),
        {"storedHashes", &UnsavedEdits::Kept::storedHashes},
    };
}

} // namespace warren
