#pragma once

#include "builder/UnsavedEdits.h"
#include "core/UndoManager.h"
#include "engine/Vector.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace warren {

// A visit to the builder: the edited level, its undo history, and whether it is saved and published. The visit outlives
// the builder's scene, so the history and the view are kept while the player tries the level out.
struct BuilderContext {
    const std::shared_ptr<Level> level;                // the level as last fetched, finalized or saved
    const std::shared_ptr<LevelDefinition> definition; // what the player edits
    const std::filesystem::path file;                  // where a local level is saved; empty if the backend stores it
    UndoManager undoManager;

    std::optional<Vector2> lastBuilderCameraPosition;
    bool ignoreEditPublishedLevelWarning = false;

    BuilderContext(std::shared_ptr<Level> builtLevel, std::shared_ptr<LevelDefinition> content,
                   std::filesystem::path ownFile = {});
    BuilderContext(const BuilderContext&) = delete;
    BuilderContext& operator=(const BuilderContext&) = delete;

    // -- What is saved and published

    bool hasUnsavedWin = false; // the player has won the level, but the backend doesn't know yet
    // The player has won the level, but hasn't published it yet, or publishing has failed.
    bool isPublishingDue = false;
    bool HasChanges() const; // compared with what was fetched or saved last
    bool HasUnsavedChanges() const { return HasChanges() || hasUnsavedWin; }
    // Whether the player has won the level as it is now.
    bool IsWon() const;
    // Whether the level is published exactly as it is now.
    bool IsPublishedAsIs() const { return _isSavedPublished && !HasChanges(); }

    // Call after the content with this hash was saved, and `level` updated.
    void OnSaved(int32_t contentHash);
    // Hashes of the versions that saving may overwrite: those that this device has fetched or sent. If the backend has
    // another version, the level was changed elsewhere. There are several hashes if the response to an earlier save was
    // lost.
    const std::vector<int32_t>& StoredHashes() const { return _storedHashes; }
    void SetStoredHashes(std::vector<int32_t> hashes) { _storedHashes = std::move(hashes); }
    // Returns the hashes of all versions that saving may overwrite. Call before sending `level`: also adds the level's
    // own hash, in case the response is lost.
    const std::vector<int32_t>& HashesToReplace();
    // Call after deleting the level: nothing is left to save.
    void OnDeleted();
    // Call if the backend no longer has the level: everything counts as unsaved.
    void OnLost();
    bool IsOnlyOnDevice() const { return !_savedHash; }
    // Restores a win that an earlier visit stored for the same content.
    void RestoreWin(const Level& won);

    UnsavedEdits unsavedEdits{*this}; // stored on this device

private:
    void NoteSaved(int32_t contentHash);

    std::optional<int32_t> _savedHash; // empty while nothing is saved
    bool _isDeleted = false;
    std::vector<int32_t> _storedHashes{level->definitionHash};
    bool _isSavedPublished = false;
};

} // namespace warren
