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

// An error that keeps the game from continuing, and the modal that shows it.
struct BlockingError {
    std::string_view modal;       // name of the modal's template
    std::string description = {}; // replaces the template's description; shown as it is
    std::string place = {};       // replaces "{PLACE}" in the description

    // The error for a failed request: the backend can't be reached, is busy, or has returned a message.
    static BlockingError Of(const std::optional<RequestFailureInfo>& failure);
    // The error for a game that must be updated.
    static BlockingError OfOldGame();
    // The error for a full disk. Returns nothing if there is enough space.
    static std::optional<BlockingError> OfDisk();
};

// Modals in front of everything else, for errors that block the game.
class SystemModals {
public:
    static constexpr RealSeconds BetweenAttempts = 5;

    // Something that can be tried again. Returns the error, or nothing if it worked.
    using Attempt = std::function<Task<std::optional<BlockingError>>()>;

    explicit SystemModals(Canvas& canvas);

    // Repeats `attempt` until it works. Meanwhile shows the error with a button for another attempt, and also tries by
    // itself every few seconds. If `giveUp` is given, the player can close the message. `giveUp` must then stop this
    // routine.
    Routine UntilItWorks(Attempt attempt, std::function<void()> giveUp = {});

    // Creates the modal for an error, without displaying it.
    static Modal& MakeMessage(ModalDisplayer& displayer, const BlockingError& error);

    ModalDisplayer& Displayer() const { return _displayer; }

private:
    class Message;

    ModalDisplayer& _displayer;
};

} // namespace warren
