#include "backend/kingdom/UnsentPlays.h"

#include "backend/FileManager.h"
#include "backend/JsonMerge.h"
#include "backend/Worker.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "core/Logger.h"
#include "engine/Files.h"
#include "engine/Scene.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace warren {

namespace {

constexpr float SecondsBetweenAttempts = 10;

// Whether repeating the request would get the same refusal.
bool IsFinal(const RequestFailureInfo& failure) {
    return failure.Says(400) || failure.IsGone();
}

// The prefix of note files, which hold plays whose own file wasn't complete when the program ended. A number for their
// order and the play's id follow the prefix.
constexpr std::string_view NotePrefix = ".played-";
constexpr size_t NoteDigits = 9;

std::string NoteName(int number, const std::string& id) {
    const std::string digits = std::to_string(number);
    return std::string(NotePrefix) + std::string(NoteDigits - digits.size(), '0') + digits + "-" + id;
}

void RemoveFile(const std::filesystem::path& path) {
    std::error_code ignored; // if deleting fails, the play is sent again, which does no harm
    std::filesystem::remove(path, ignored);
}

// Empty if the id can't be used as a file name.
std::optional<std::filesystem::path> FileOf(const std::string& id, const UnsentPlay& play) {
    return User::FileOf("unsent/" + id, play.userId);
}

// Writes on the worker thread, so that no frame waits for the disk. Files are written and removed in the order of the
// calls.
Task<bool> Write(std::filesystem::path path, std::string text, std::vector<std::filesystem::path> notes) {
    const auto error = co_await Worker::Instance().Run<std::error_code>([path, text, notes] {
        const std::error_code failure = Files::Write(path, text);
        if (!failure)
            std::ranges::for_each(notes, RemoveFile);
        return failure;
    });
    co_return FileManager::ReportSave(error, text.size(), path);
}

Task<bool> Remove(std::vector<std::filesystem::path> files) {
    co_return co_await Worker::Instance().Run<bool>([files] {
        std::ranges::for_each(files, RemoveFile);
        return true;
    });
}

} // namespace

template<> Record<UnsentPlay> Describe() {
    return {
        {"levelId", &UnsentPlay::levelId},
        {"data", &UnsentPlay::data},
        {"changes", &UnsentPlay::changes},
        {"session", &UnsentPlay::session},
    };
}

void UnsentPlays::OnCreate() {
    _loggedIn = RemoteUserManager::OnLogin().Add([this](const User& user) {
        if (_players.insert(user.id).second)
            LoadPlaysOf(user.id);
        SendAllDue();
    });
}

// Loads what wasn't sent before the program ended last time.
void UnsentPlays::LoadPlaysOf(const std::string& userId) {
    const auto folder = User::FileOf("unsent", userId);
    if (!folder)
        return;
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(*folder, ignored)) {
        const std::string id = file.path().filename().string();
        if (!id.starts_with('.'))
            Load(id, userId, file.path());
    }
    LoadNotes(userId, *folder);
}

void UnsentPlays::Load(const std::string& id, const std::string& userId, const std::filesystem::path& file) {
    auto play = FileManager::LoadObjectFromFile<UnsentPlay>(file);
    if (!play)
        return LogError(*this, "What was played can't be sent: " + play.Error());
    play->userId = userId;
    Entry& entry = EntryFor(id, *play);
    entry.play = std::move(*play);
    entry.version++;
    entry.isDue = true;
}

// Loads the note files, oldest first. Each note holds a newer state of a play than the play's own file, so the newer
// state replaces the older.
void UnsentPlays::LoadNotes(const std::string& userId, const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> notes;
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored)) {
        if (file.path().filename().string().starts_with(NotePrefix))
            notes.push_back(file.path());
    }
    std::ranges::sort(notes);
    for (const std::filesystem::path& note : notes) {
        const std::string name = note.filename().string();
        const std::string id = name.substr(std::min(name.size(), NotePrefix.size() + NoteDigits + 1));
        Load(id, userId, note);
        Entry* entry = _entries.Find(id);
        if (entry && FileOf(id, entry->play)) {
            entry->notes.push_back(note);
            (void)Store(id);
        }
        _noteCount = std::max(_noteCount, std::atoi(name.c_str() + NotePrefix.size()));
    }
}

void UnsentPlays::Update() {
    _secondsToNextAttempt -= GetScene().clock.unscaledDelta;
    if (_secondsToNextAttempt <= 0)
        SendAllDue();
}

// Returns the entry with this id. If it belongs to another player, starts a new one; the other player's file stays.
UnsentPlays::Entry& UnsentPlays::EntryFor(const std::string& id, const UnsentPlay& play) {
    Entry& entry = _entries[id];
    if (entry.play.userId != play.userId)
        entry = {.play = {}, .version = entry.version, .notes = {}};
    return entry;
}

void UnsentPlays::Keep(const std::string& id, UnsentPlay play) {
    Entry& entry = EntryFor(id, play);
    for (std::string& earlier : entry.play.changes) {
        if (std::ranges::find(play.changes, earlier) == play.changes.end())
            play.changes.push_back(std::move(earlier));
    }
    entry.play = std::move(play);
    entry.version++;
    const auto file = FileOf(id, entry.play);
    if (!file)
        return;
    entry.notes.push_back(file->parent_path() / NoteName(++_noteCount, id));
    if (const std::error_code error = Files::Note(entry.notes.back(), ToJson(entry.play)))
        LogError(*this, "What was played isn't safe yet: " + error.message());
    (void)Store(id);
}

// Writes the play to its own file, then deletes the note files with earlier states of the play. Otherwise the next
// start would load an earlier state.
Task<bool> UnsentPlays::Store(std::string id) {
    const Ref<UnsentPlays> self = this;
    Entry* entry = _entries.Find(id);
    const int version = entry->version;
    const bool isKept = co_await Write(*FileOf(id, entry->play), ToJson(entry->play), entry->notes);
    entry = self ? _entries.Find(id) : nullptr;
    if (entry && entry->version == version) {
        entry->isKept = isKept;
        if (isKept)
            entry->notes.clear();
    }
    co_return isKept;
}

UserLevelData UnsentPlays::ApplyTo(const UserLevelData& answered) const {
    const Entry* entry = _entries.Find(answered.id);
    if (!entry || !entry->play.data)
        return answered;
    const std::vector<std::string_view> changes(entry->play.changes.begin(), entry->play.changes.end());
    const Result<UserLevelData> merged = MergeWithJson(answered, ToJson(*entry->play.data, changes));
    return merged ? *merged : answered;
}

Task<std::optional<RequestFailureInfo>> UnsentPlays::Send(std::string id) {
    Entry* entry = _entries.Find(id);
    if (!entry)
        co_return std::nullopt;
    entry->isDue = true;
    if (entry->play.userId != User::Current().id)
        co_return std::nullopt; // the play belongs to another player, and is sent after that player's next login

    const Ref<UnsentPlays> self = this;
    const UnsentPlay play = entry->play;
    const int version = entry->version;
    std::optional<RequestFailureInfo> failure;
    if (play.data) {
        const std::vector<std::string_view> changes(play.changes.begin(), play.changes.end());
        auto* records = GetComponent<RemoteUserLevelDataManager>();
        const auto result = co_await records->UpdateUserLevelData(*play.data, play.userId, changes, nullptr);
        failure = result.failure;
        if (const int32_t gold = result.success ? result.success->responseObject.goldLater : 0; gold > 0 && self)
            onGoldLater.Raise(gold);
    } else if (play.session) {
        auto* sessions = GetComponent<RemoteUserLevelSessionManager>();
        const auto result = co_await sessions->Create(*play.session, play.userId, play.levelId, nullptr);
        failure = result.failure;
    }
    if (!self)
        co_return failure;
    if (failure && IsFinal(*failure)) {
        LogError(*this, "The backend refuses what was played in " + play.levelId);
        if (failure->IsGone())
            onLevelGone.Raise(play);
        failure.reset();
    }
    entry = _entries.Find(id);
    if (!failure && entry && entry->version == version)
        Forget(id);
    co_return failure;
}

void UnsentPlays::Forget(const std::string& id) {
    Entry& entry = *_entries.Find(id);
    std::vector<std::filesystem::path> files = std::move(entry.notes);
    if (const auto path = FileOf(id, entry.play))
        files.push_back(*path);
    _entries.Remove(id);
    (void)Remove(std::move(files));
}

Task<bool> UnsentPlays::SendRecords() {
    const Ref<UnsentPlays> self = this;
    for (const std::string& id : AllDue()) {
        const Entry* entry = _entries.Find(id);
        const bool isRecord = entry && entry->play.data;
        if (isRecord && co_await Send(id))
            break; // stops at the first failure; the next request for a level will show the error
        if (!self)
            co_return false;
    }
    co_return self != nullptr;
}

std::vector<std::string> UnsentPlays::AllDue() const {
    std::vector<std::string> due;
    for (const auto& [id, entry] : _entries) {
        if (entry.isDue)
            due.push_back(id);
    }
    return due;
}

void UnsentPlays::SendAllDue() {
    _secondsToNextAttempt = SecondsBetweenAttempts;
    for (auto& [id, entry] : _entries) {
        if (!std::exchange(entry.isKept, true))
            (void)Store(id); // tries again, because the disk may have free space now
    }
    for (const std::string& id : AllDue())
        (void)Send(id);
}

} // namespace warren
