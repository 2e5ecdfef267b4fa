#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Duration.h"
#include "engine/Routine.h"
#include "engine/Task.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// What keeps the game from going on, and how the player is told.
struct BlockingError {
    std::string_view modal;       // a template
    std::string description = {}; // instead of the template's own; shown as it is
    std::string place = {};       // for the template's "{PLACE}"

    // A backend that can't be reached, one that has no time, or one that has something to say.
    static BlockingError Of(const std::optional<RequestFailureInfo>& failure);
    // One that must be updated.
    static BlockingError OfOldGame();
    // A disk without room to keep what the player achieves.
    static std::optional<BlockingError> OfDisk();
};

// Messages over everything else, for what the game can't do without.
class SystemModals {
public:
    static constexpr RealSeconds BetweenAttempts = 5;

    // Nothing, when it worked.
    using Attempt = std::function<Task<std::optional<BlockingError>>()>;

    explicit SystemModals(Canvas& canvas);

    // Tries until it works. Meanwhile the player is told what is wrong, and may press for another attempt; without a
    // press there is one every few seconds, so that the game goes on once the cause is gone. With `giveUp` the player
    // may close the message instead, which is to stop the routine that waits.
    Routine UntilItWorks(Attempt attempt, std::function<void()> giveUp = {});

    // What tells the player of it, not shown yet.
    static Modal& MakeMessage(ModalDisplayer& displayer, const BlockingError& error);

    ModalDisplayer& Displayer() const { return _displayer; }

private:
    class Message;

    ModalDisplayer& _displayer;
};

} // namespace warren
