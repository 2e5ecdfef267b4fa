#pragma once

#include "engine/Event.h"
#include "engine/Result.h"
#include "engine/Task.h"
#include "level/Level.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <system_error>

namespace warren {

class BuilderManager;

// Keeps on this device what somebody builds, until it is saved: a crash takes no more than the last edit.
//
// There is one file a level, a `Level` under the key of those that players build. It is written beside the game, in the
// first frame in which there is something new and the last writing is over.
class UnsavedEdits {
public:
    explicit UnsavedEdits(BuilderManager& manager);
    UnsavedEdits(const UnsavedEdits&) = delete;
    UnsavedEdits& operator=(const UnsavedEdits&) = delete;
    ~UnsavedEdits();

    // What an earlier run has left of the level, if anything. To be asked when the level has been opened, before the
    // first update. A damaged file is a failure, and set aside.
    Result<std::optional<Level>> Find();
    // As a step, so that the player can still go back to what he had saved. False when nobody can read the level.
    bool Restore(const Level& unsaved);
    // When the player doesn't want them.
    void Forget();

    void Update(); // once a frame

private:
    std::optional<std::filesystem::path> File() const;
    bool IsWriting();
    void Write();
    void Run(std::function<std::error_code()> job);

    BuilderManager& _manager;
    Subscription _changes;
    bool _isOld = false; // what the file says
    bool _isOwn;         // not left by an earlier run
    std::optional<int32_t> _savedHash;
    std::optional<Task<std::error_code>> _writing;
};

} // namespace warren
