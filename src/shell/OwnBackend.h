#pragma once

#include "engine/Task.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class LocalBackend;

// The backend of a player who joins no other: a part of this program, with its data in a folder of the player's. It
// starts beside the game.
class OwnBackend {
public:
    // `admins` are the e-mail addresses of accounts that may administer it.
    explicit OwnBackend(std::vector<std::string> admins);
    ~OwnBackend();

    // Why there is no address when a newer game has used the data.
    static constexpr std::string_view NeedsNewerGame = "a newer game has used the data";

    // Its address, or why there is none. Each time it is asked for after a failure, it begins anew.
    Task<Result<std::string>> Url();

    // What is left of the player's data when it was damaged at this start; empty for most.
    std::string DamagedFile() const;

    // Whether it had that address the last time, and so has it again, if nobody else has taken it.
    static bool IsAddress(std::string_view url);

    static std::filesystem::path Folder();

    // Where it puts the letters that it can't send.
    std::filesystem::path MailFolder() const;

private:
    using Started = Result<std::shared_ptr<LocalBackend>>;

    Task<Started> Start() const;

    std::filesystem::path _folder;
    std::vector<std::string> _admins;
    std::optional<Task<Started>> _start;
    // Also held by whoever waits for the start.
    std::shared_ptr<std::shared_ptr<LocalBackend>> _backend = std::make_shared<std::shared_ptr<LocalBackend>>();
};

} // namespace warren
