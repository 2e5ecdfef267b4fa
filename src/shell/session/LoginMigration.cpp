#include "shell/session/LoginMigration.h"

#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "shell/OwnBackend.h"
#include "shell/links/DesktopEntry.h"

#include <algorithm>
#include <filesystem>

namespace warren::LoginMigration {

namespace {

namespace fs = std::filesystem;

// The server that was used last; empty if it was the game's own backend. If no backend was used before, returns
// `joined`.
std::string LastServer(const std::string& joined) {
    std::error_code ignored;
    const std::string last = DesktopEntry::ValueOf("--server");
    return last.empty() && !fs::exists(OwnBackend::Folder(), ignored) ? joined : last;
}

bool Exists(const fs::path& file) {
    std::error_code ignored;
    return fs::exists(file, ignored) || fs::exists(FileManager::PreviousFile(file), ignored);
}

// Whether each server already has its own login. This is the case if a server's folder contains a device token, or if
// the file "user_address" exists.
bool HasLoginPerServer() {
    std::error_code ignored;
    const fs::directory_iterator servers(DataFolder::Path() / "servers", ignored);
    return Exists(DataFolder::Path() / "user_address") ||
           std::ranges::any_of(servers, [](const auto& server) { return Exists(server.path() / "device"); });
}

// Moves the login to the folder of the server. May be interrupted at any point: the device token is written last, and
// the next start repeats everything if the token is missing.
void MoveTo(const std::string& server) {
    const fs::path home = DataFolder::Path();
    ServerContext there;
    there.Join(server);
    std::error_code ignored; // the files may not exist
    fs::create_directories(there.FileOf({}), ignored);
    // Copies the unsent data instead of moving it, because some of it may belong to the game's own backend.
    fs::copy(home / "unsent", there.FileOf("unsent"),
             fs::copy_options::recursive | fs::copy_options::overwrite_existing, ignored);
    for (const fs::path& login : {FileManager::PreviousFile("user"), fs::path("user")}) {
        if (!fs::exists(there.FileOf(login.string()), ignored))
            fs::rename(home / login, there.FileOf(login.string()), ignored);
    }
    FileManager::DeleteFile(home / "cache");
    std::string token; // copied, not moved: the game's own backend identifies the player by the same token
    if (!Files::Read(home / "device", token))
        (void)Files::Write(there.FileOf("device"), token);
}

} // namespace

// Does nothing if each server already has its own login. A stored flag says so, but it may get lost, so the files are
// checked, too.
void SeparateLogins(const std::string& joined) {
    constexpr std::string_view Key = "has_login_by_server";
    Preferences preferences;
    if (preferences.GetBool(Key))
        return;
    const std::string last = HasLoginPerServer() ? std::string() : LastServer(joined);
    if (!last.empty())
        MoveTo(last);
    preferences.SetBool(Key, true);
}

} // namespace warren::LoginMigration
