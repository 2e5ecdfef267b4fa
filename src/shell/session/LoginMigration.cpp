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

// Whoever has never played alone has always played there.
std::string LastServer(const std::string& joined) {
    std::error_code ignored;
    const std::string last = DesktopEntry::ValueOf("--server");
    return last.empty() && !fs::exists(OwnBackend::Folder(), ignored) ? joined : last;
}

bool Exists(const fs::path& file) {
    std::error_code ignored;
    return fs::exists(file, ignored) || fs::exists(FileManager::PreviousFile(file), ignored);
}

// Then there is a token for each server, and an address beside each login.
bool HasOneForEach() {
    std::error_code ignored;
    const fs::directory_iterator servers(DataFolder::Path() / "servers", ignored);
    return Exists(DataFolder::Path() / "user_address") ||
           std::ranges::any_of(servers, [](const auto& server) { return Exists(server.path() / "device"); });
}

// It may be broken off anywhere: until the token is there, which goes last, the next start begins again.
void MoveTo(const std::string& server) {
    const fs::path home = DataFolder::Path();
    ServerContext there;
    there.Join(server);
    std::error_code ignored; // there may be no such files
    fs::create_directories(there.FileOf({}), ignored);
    fs::copy(home / "unsent", there.FileOf("unsent"),
             fs::copy_options::recursive | fs::copy_options::overwrite_existing, ignored); // each takes its own of it
    for (const fs::path& login : {FileManager::PreviousFile("user"), fs::path("user")}) {
        if (!fs::exists(there.FileOf(login.string()), ignored))
            fs::rename(home / login, there.FileOf(login.string()), ignored);
    }
    FileManager::DeleteFile(home / "cache");
    std::string token; // both know him by it
    if (!Files::Read(home / "device", token))
        (void)Files::Write(there.FileOf("device"), token);
}

} // namespace

// The mark alone decides nothing: it may get lost.
void TellApart(const std::string& joined) {
    constexpr std::string_view Key = "has_login_by_server";
    Preferences preferences;
    if (preferences.GetBool(Key))
        return;
    const std::string last = HasOneForEach() ? std::string() : LastServer(joined);
    if (!last.empty())
        MoveTo(last);
    preferences.SetBool(Key, true);
}

} // namespace warren::LoginMigration
