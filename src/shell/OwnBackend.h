#pragma once

#include "engine/Task.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace warren {

class LocalBackend;

// The backend of a player who joins no other: a part of this program, with its data in a folder of the player's. It
// starts beside the game.
class OwnBackend {
public:
    explicit OwnBackend(std::filesystem::path folder);
    ~OwnBackend();

    // Its address, or why there is none. Each time it is asked for after a failure, it begins anew.
    Task<Result<std::string>> Url();

    // Where it puts the letters that it can't send.
    std::filesystem::path MailFolder() const;

private:
    using Started = Result<std::shared_ptr<LocalBackend>>;

    static Task<Started> StartIn(std::filesystem::path folder);

    std::filesystem::path _folder;
    std::optional<Task<Started>> _start;
    // Also held by whoever waits for the start.
    std::shared_ptr<std::shared_ptr<LocalBackend>> _backend = std::make_shared<std::shared_ptr<LocalBackend>>();
};

} // namespace warren
