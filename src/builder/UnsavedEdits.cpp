/*
 * Stores the unsaved state of a level in a file and offers it again on a later visit. Find() comes
 * first, because it decides whether the file may be overwritten. After that, OnChange() marks the
 * file as outdated, Update() calls Keep() when no write is running, and Keep() either hands a copy
 * of the level to the worker or deletes a file that is no longer needed. IsWriting() collects the
 * result of the write and schedules another attempt if it failed. The static functions work
 * without a visit and use the current user.
 */
#include "builder/UnsavedEdits.h"

#include "backend/FileManager.h"
#include "backend/Worker.h"
#include "backend/accounts/FileMigration.h"
#include "backend/records/User.h"
#include "builder/BuilderContext.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"

#include <utility>

namespace warren {

namespace {

// Counted from the moment a failure is noticed. A direct call of Keep() doesn't wait for it.
constexpr float SecondsBetweenAttempts = 5;

constexpr std::string_view FolderOfPlayer = "edits";

// The folder for edits of local levels, which belong to the device, not to a user.
std::filesystem::path FolderOfDevice() {
    return DataFolder::Path() / "unsaved_levels";
}

// The file with the level's edits. Empty if the id isn't a valid file name.
std::optional<std::filesystem::path> FileOf(std::string_view levelId, std::string_view userId = User::Current().id) {
    // The user id plays no part for local levels, so all users of the device share these files.
    if (levelId.starts_with("local."))
        return Files::PathInside(FolderOfDevice(), levelId);
    return User::FileOf(std::string(FolderOfPlayer) + "/" + std::string(levelId), userId);
}

Result<UnsavedEdits::Kept> Read(const std::filesystem::path& file) {
    const Result<std::string> text = FileManager::LoadFile(file);
    return text ? Encryption::DecryptToObject<UnsavedEdits::Kept>(*text, Encryption::LevelKey())
                : Failure{text.Error()};
}

// Deletes in the background and ignores errors, so a file that doesn't exist is fine. The task has
// its own copy of the path, because the caller's may be gone by the time it runs.
void Remove(const std::optional<std::filesystem::path>& file) {
    if (!file)
        return;
    (void)Worker::Instance().Run<bool>([file = *file] {
        std::error_code ignored;
        return std::filesystem::remove(file, ignored);
    });
}

} // namespace

UnsavedEdits::UnsavedEdits(BuilderContext& visit) : _visit(visit), _userId(User::Current().id) {}

UnsavedEdits::~UnsavedEdits() {
    if (isGivenUp)
        Forget();
}

// Uses the user from the start of the visit, so the path stays the same if another user logs in
// meanwhile.
std::optional<std::filesystem::path> UnsavedEdits::File() const {
    return FileOf(_visit.level->id, _userId);
}

Result<std::optional<UnsavedEdits::Kept>> UnsavedEdits::Find() {
    Worker::Instance().Await(); // an earlier visit may still be deleting the file
    FileMigration::TakeUpEdits(_visit.level->id);
    const auto file = File();
    std::error_code error;
    // Once the file may be overwritten, its content belongs to this visit and there is nothing to
    // offer.
    if (_mayOverwrite || !file || !std::filesystem::exists(*file, error)) {
        _mayOverwrite = true;
        return std::optional<Kept>();
    }
    Result<Kept> level = Read(*file);
    const bool isSame = level && level->definitionHash == _visit.definition->GetHashCode();
    // Nothing to decide for the player: the file holds the same definition as the open level, or
    // just a win. A win counts only for the same definition, so it is dropped if the level has
    // changed since.
    if (isSame || (level && !level->hasEdits)) {
        if (isSame && level->hasWin && !_visit.IsPublishedAsIs())
            _visit.RestoreWin(*level);
        _mayOverwrite = true;
        if (!_visit.HasUnsavedChanges())
            Forget(); // all edits in the file have already been saved in the level
        return std::optional<Kept>();
    }
    // `_mayOverwrite` stays false here, so Keep() spares the file until this visit has changes of
    // its own or Forget() is called.
    if (level)
        return std::optional(std::move(*level));

    std::filesystem::path newName;
    error = Files::SetAside(*file, newName);
    LogError(*this, "Unsaved edits can't be read: " + level.Error() + ". " +
                        (error ? error.message() : "They are now in " + newName.string()));
    return Failure{level.Error()};
}

// A change after the player chose to discard makes the edits worth keeping again, so the
// destructor won't delete them.
void UnsavedEdits::OnChange() {
    _isOutdated = true;
    isGivenUp = false;
}

void UnsavedEdits::Update(float seconds) {
    _secondsToNextAttempt -= seconds;
    // IsWriting() must come first: if it finds a failed write, it sets the wait to 5 seconds, and
    // the last condition then holds Keep() back. Without a failure the countdown is at or below 0,
    // so a change is written at the next update.
    if (!IsWriting() && _isOutdated && _secondsToNextAttempt <= 0)
        Keep();
}

void UnsavedEdits::Keep() {
    const auto file = File();
    if (!_isOutdated || !file)
        return;
    _isOutdated = false;
    if (!_mayOverwrite && !_visit.HasChanges())
        return; // leaves the edits of an earlier visit alone until the player decides about them
    const bool hasWin = _visit.IsWon() && (_visit.hasUnsavedWin || _visit.isPublishingDue);
    // The level is back in its saved state and there is no win to keep, so an old file would only
    // offer outdated edits.
    if (!_visit.HasUnsavedChanges() && !hasWin)
        return Forget();
    _mayOverwrite = true;
    // The definition is stored in a copy, which the task then owns. The open level stays as it is,
    // and later edits can't affect a write in progress.
    Kept level{*_visit.level, _visit.StoredHashes(), _visit.HasChanges(), hasWin};
    level.StoreLevelDefinition(*_visit.definition);
    _writing = Worker::Instance().Run<std::error_code>([file = *file, level = std::move(level)] {
        return Files::Write(file, Encryption::EncryptObject(level, Encryption::LevelKey()) + '\n');
    });
}

// Not a plain query: the first call after a write has ended takes its result. After a failure it
// returns false but sets `_isOutdated`, which is why AreKept() has to ask this before it reads the
// flag.
bool UnsavedEdits::IsWriting() {
    if (!_writing || !_writing->IsDone())
        return _writing.has_value();
    const std::error_code error = _writing->Result();
    _writing.reset();
    if (!FileManager::ReportSave(error, _visit.level->jsonDefinition.size(), *File())) {
        _isOutdated = true;
        _secondsToNextAttempt = SecondsBetweenAttempts;
    }
    return false;
}

void UnsavedEdits::Forget() {
    _isOutdated = false;
    _mayOverwrite = true;
    // Drops the result of a write, so that its failure can't mark the file as outdated again.
    _writing.reset();
    Remove(File());
}

void UnsavedEdits::Forget(std::string_view levelId) {
    Remove(FileOf(levelId));
}

std::vector<std::string> UnsavedEdits::LevelIds() {
    Worker::Instance().Await();
    std::vector<std::string> ids;
    std::error_code ignored;
    for (const auto& folder : {User::FileOf(FolderOfPlayer), std::optional(FolderOfDevice())}) {
        // With an error code, a folder that can't be opened yields no entries instead of throwing.
        for (const auto& file : std::filesystem::directory_iterator(folder.value_or(""), ignored)) {
            std::string name = file.path().filename().string();
            if (!name.starts_with('.') && name.find(".damaged") == std::string::npos)
                ids.push_back(std::move(name));
        }
    }
    return ids;
}

// A missing, unreadable or damaged file gives an empty result. Unlike Find(), this doesn't rename
// a damaged file.
std::optional<UnsavedEdits::Kept> UnsavedEdits::OfLevel(std::string_view levelId) {
    Worker::Instance().Await();
    const auto file = FileOf(levelId);
    Result<Kept> level = file ? Read(*file) : Failure{"no file has such a name"};
    return level ? std::optional(std::move(*level)) : std::nullopt;
}

// The fields of the level come first, so one file holds the whole level along with the state of
// its edits.
template<> Record<UnsavedEdits::Kept> Describe() {
    return {
        RecordOf<Level>(),
        {"storedHashes", &UnsavedEdits::Kept::storedHashes},
        {"hasEdits", &UnsavedEdits::Kept::hasEdits},
        {"hasWin", &UnsavedEdits::Kept::hasWin},
    };
}

} // namespace warren
