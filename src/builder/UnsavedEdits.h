#pragma once

#include "engine/Result.h"
#include "engine/Task.h"
#include "level/Level.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace warren {

struct BuilderContext;

// Keeps unsaved edits on this device, so that a crash loses at most the last edit.
//
// Each level has one encrypted file. It is written in the background, as soon as there are changes and the previous
// write is over. Failed writes are retried.
class UnsavedEdits {
public:
    explicit UnsavedEdits(BuilderContext& visit);
    UnsavedEdits(const UnsavedEdits&) = delete;
    UnsavedEdits& operator=(const UnsavedEdits&) = delete;
    ~UnsavedEdits();

    struct Kept : Level {
        std::vector<int32_t> storedHashes; // hashes of versions that saving may overwrite, see `BuilderContext`
        bool hasEdits = true;
        bool hasWin = false;
    };
    // Returns edits that an earlier visit has left, so that the player can decide whether to restore them. A win
    // without edits is restored immediately. If the file is damaged, it is renamed and the result is a failure.
    Result<std::optional<Kept>> Find();

    // Call after each change of the level, and after saving.
    void OnChange();
    // Call once a frame, except while the player holds a part of the level.
    void Update(float seconds);
    // Starts writing immediately, without waiting for the next Update().
    void Keep();
    bool IsWriting();
    // Whether everything is written, so that the player can leave without losing edits.
    bool AreKept() { return !IsWriting() && !_isOutdated; }

    // Deletes the stored edits.
    void Forget();
    // Set when the player leaves and discards the edits. They are only deleted in the destructor, because leaving can
    // still be cancelled.
    bool isGivenUp = false;

    // -- Stored edits of any level, open or not

    static std::vector<std::string> LevelIds();
    // The stored edits of this level; empty if there are none. Ignores those of other users, unless the level is local:
    // local levels belong to the device.
    static std::optional<Kept> OfLevel(std::string_view levelId);
    static void Forget(std::string_view levelId);

private:
    std::optional<std::filesystem::path> File() const;

    BuilderContext& _visit;
    const std::string _userId;  // owner of the edits: another user may log in before they are written
    bool _isOutdated = false;   // the file lacks the last changes
    bool _mayOverwrite = false; // the file isn't from an earlier visit, so it may be overwritten
    std::optional<Task<std::error_code>> _writing;
    float _secondsToNextAttempt = 0;
};

template<> Record<UnsavedEdits::Kept> Describe();

} // namespace warren
