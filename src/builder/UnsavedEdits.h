#pragma once

#include "engine/Result.h"
#include "engine/Task.h"
#include "level/Level.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <system_error>
#include <vector>

namespace warren {

struct BuilderContext;

// Keeps on this device what somebody builds, until it is saved: a crash takes no more than the last edit.
//
// There is one file a level, a `Level` under the key of those that players build. It is written beside the game, in the
// first frame in which there is something new and the last writing is over.
class UnsavedEdits {
public:
    explicit UnsavedEdits(const BuilderContext& visit) : _visit(visit) {}
    UnsavedEdits(const UnsavedEdits&) = delete;
    UnsavedEdits& operator=(const UnsavedEdits&) = delete;
    ~UnsavedEdits();

    struct Kept : Level {
        std::vector<int32_t> storedHashes; // see BuilderContext; the level may have been saved elsewhere since
    };
    // What an earlier visit has left of the level, if anything, until the player has said what becomes of it. A damaged
    // file is a failure, and set aside.
    Result<std::optional<Kept>> Find();

    // Of the level, or of what is saved of it.
    void OnChange();
    // Once a frame, but for those in which the player holds a part of the level in his hand.
    void Update();
    // What is new, without waiting for the next frame.
    void Keep();

    // The player doesn't want them.
    void Forget();
    // He leaves without them. He may still stay, so they only go with the visit.
    bool isGivenUp = false;

    // Of all levels of which something is kept.
    static std::vector<std::string> LevelIds();

private:
    std::optional<std::filesystem::path> File() const;
    bool IsWriting();
    void Run(std::function<std::error_code()> job);

    const BuilderContext& _visit;
    bool _isOld = false; // what the file says
    bool _isOwn = false; // not left by an earlier visit
    std::optional<Task<std::error_code>> _writing;
};

template<> Record<UnsavedEdits::Kept> Describe();

} // namespace warren
