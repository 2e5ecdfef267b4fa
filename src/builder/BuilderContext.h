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

// A level that is being built, for as long as somebody is at it: the one who knows what of it is where. It outlives the
// builder's scene: whoever tries the level out finds the same history and the same view.
struct BuilderContext {
    const std::shared_ptr<Level> level;                // as it was fetched, finalized or saved last
    const std::shared_ptr<LevelDefinition> definition; // what its builder sees
    const std::filesystem::path file;                  // of one that the backend doesn't know
    UndoManager undoManager;

    std::optional<Vector2> lastBuilderCameraPosition;
    bool ignoreEditPublishedLevelWarning = false;

    BuilderContext(std::shared_ptr<Level> builtLevel, std::shared_ptr<LevelDefinition> content,
                   std::filesystem::path ownFile = {});
    BuilderContext(const BuilderContext&) = delete;
    BuilderContext& operator=(const BuilderContext&) = delete;

    // -- What of it is where

    bool hasUnsavedWin = false; // the backend doesn't know yet that the level can be beaten
    // He has won it, and hasn't said yet whether others get it, or they couldn't get it yet.
    bool isPublishingDue = false;
    bool HasChanges() const; // against what was fetched or saved last
    bool HasUnsavedChanges() const { return HasChanges() || hasUnsavedWin; }
    // He has beaten it as it is.
    bool IsWon() const;
    // They play just this.
    bool DoOthersHaveIt() const { return _isSavedPublished && !HasChanges(); }

    // Content with that hash; the level says what else is known of it.
    void OnSaved(int32_t contentHash);
    // What the backend may have without anybody having saved it elsewhere: on another device, or as another who looks
    // after the game's own levels. Several contents where answers were lost.
    const std::vector<int32_t>& StoredHashes() const { return _storedHashes; }
    void SetStoredHashes(std::vector<int32_t> hashes) { _storedHashes = std::move(hashes); }
    // Before the level is sent as it is now: it may replace these.
    const std::vector<int32_t>& HashesToReplace();
    // He has deleted the level: there is nothing to save.
    void OnDeleted();
    // Only this device still has it: all of it is to be saved.
    void OnLost();
    bool IsOnlyHere() const { return !_savedHash; }
    // That of an earlier visit, of just this content.
    void TakeBackWin(const Level& won);

    UnsavedEdits unsavedEdits{*this}; // on this device

private:
    void NoteSaved(int32_t contentHash);

    std::optional<int32_t> _savedHash; // none while nothing is saved
    bool _isDeleted = false;
    std::vector<int32_t> _storedHashes{level->definitionHash};
    bool _isSavedPublished = false;
};

} // namespace warren
