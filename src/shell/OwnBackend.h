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

// The backend for players who join no server. It runs in this process, and keeps its data in the player's folder.
// Starts in the background.
class OwnBackend {
public:
    // `admins` are the e-mail addresses of accounts that may administer the backend.
    explicit OwnBackend(std::vector<std::string> admins);
    ~OwnBackend();

    // The reason why Url() fails if a newer version of the game has used the data.
    static constexpr std::string_view NeedsNewerGame = "a newer game has used the data";

    // Returns the backend's address, or why it couldn't start. After a failure, each call tries to start it again.
    Task<Result<std::string>> Url();

    // Name of the old data file if it was damaged and had to be recovered at this start; usually empty.
    std::string DamagedFile() const;

    // Whether the backend had this address at the last start. It gets the same address again if the port is free.
    static bool IsAddress(std::string_view url);

    static std::filesystem::path Folder();

    // The folder of e-mails that the backend couldn't send.
    std::filesystem::path MailFolder() const;

private:
    using Started = Result<std::shared_ptr<LocalBackend>>;

    Task<Started> Start() const;

    std::filesystem::path _folder;
    std::vector<std::string> _admins;
    std::optional<Task<Started>> _start;
    // Shared with coroutines that wait until the backend has started.
    std::shared_ptr<std::shared_ptr<LocalBackend>> _backend = std::make_shared<std::shared_ptr<LocalBackend>>();
};

} // namespace warren
