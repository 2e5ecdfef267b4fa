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

// Keeps on this device what somebody builds, until it is saved: a crash takes no more than the last edit.
//
// There is one file a level, a `Level` under the key of those that players build. It is written beside the game, in the
// first frame in which there is something new and the last writing is over; where that fails, it is tried again.
class UnsavedEdits {
public:
    explicit UnsavedEdits(BuilderContext& visit);
    UnsavedEdits(const UnsavedEdits&) = delete;
    UnsavedEdits& operator=(const UnsavedEdits&) = delete;
    ~UnsavedEdits();

    struct Kept : Level {
        std::vector<int32_t> storedHashes; // see BuilderContext; the level may have been saved elsewhere since
        bool hasEdits = true;
        bool hasWin = false;
    };
    // What an earlier visit has left of the level, if anything, until the player has said what becomes of it. A win
    // needs no question: the visit has it again. A damaged file is a failure, and set aside.
    Result<std::optional<Kept>> Find();

    // Of the level, or of what is saved of it.
    void OnChange();
    // Once a frame, but for those in which the player holds a part of the level in his hand.
    void Update(float seconds);
    // What is new, without waiting for the next frame.
    void Keep();
    bool IsWriting();
    // Whoever leaves now finds all of it again.
    bool AreKept() { return !IsWriting() && !_isOld; }

    // The player doesn't want them.
    void Forget();
    // He leaves without them. He may still stay, so they only go with the visit.
    bool isGivenUp = false;

    // -- Of all levels, whatever has become of them

    static std::vector<std::string> LevelIds();
    // By the player who is logged in, or local ones.
    static std::optional<Kept> OfLevel(std::string_view levelId);
    static void Forget(std::string_view levelId);

private:
    std::optional<std::filesystem::path> File() const;

    BuilderContext& _visit;
    const std::string _userId; // who builds: somebody else may be logged in when he leaves
    bool _isOld = false;       // what the file says
    bool _isOwn = false;       // not left by an earlier visit
    std::optional<Task<std::error_code>> _writing;
    float _secondsToNextAttempt = 0;
};

template<> Record<UnsavedEdits::Kept> Describe();

} // namespace warren
