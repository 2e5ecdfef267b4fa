/*
 * Hands the single old login over to the server that was used last, by filling that server's
 * folder from the files in the data folder. A flag in the preferences limits this to one run. If
 * no last server can be determined, the files stay where they are.
 */
#include "shell/session/ServersLogin.h"

#include "backend/Credential.h"
#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "engine/DataFolder.h"
#include "engine/Preferences.h"
#include "shell/OwnBackend.h"
#include "shell/links/DesktopEntry.h"

#include <filesystem>

namespace warren::ServersLogin {

namespace {

// Whoever has never played alone has always played there.
std::string LastServer(const std::string& joined) {
    std::error_code none;
    const std::string last = DesktopEntry::ValueOf("--server");
    // For example, without a "--server" entry the result is `joined` if the own backend has no
    // folder, and empty if it has one.
    return last.empty() && !std::filesystem::exists(OwnBackend::Folder(), none) ? joined : last;
}

} // namespace

void TellApart(const std::string& joined) {
    constexpr std::string_view Key = "has_login_by_server";
    Preferences preferences;
    if (preferences.GetBool(Key))
        return;
    preferences.SetBool(Key, true);
    const std::string last = LastServer(joined);
    if (last.empty())
        return;

    // A separate context supplies the paths in that server's folder, so the shared instance isn't
    // needed here.
    ServerContext there;
    there.Join(last);
    std::error_code none; // there may be no such files
    std::filesystem::create_directories(there.FileOf({}), none);
    // No overwrite option is given, so a device file that the server's folder already has is kept.
    for (const char* name : {"device", "unsent"}) // both know him by the one, and of the other each takes its own
        std::filesystem::copy(DataFolder::Path() / name, there.FileOf(name), std::filesystem::copy_options::recursive,
                              none);
    const std::filesystem::path login = DataFolder::Path() / "user";
    if (const auto credential = FileManager::LoadObjectFromEncryptedFile<Credential>(login, Credential::PassPhrase())) {
        // The old login is deleted only after the new one has been saved. If reading or saving
        // fails, it stays.
        if (FileManager::SaveObjectToEncryptedFile(*credential, there.FileOf("user"), Credential::PassPhrase()))
            FileManager::DeleteFile(login);
    }
    FileManager::DeleteFile(DataFolder::Path() / "cache");
}

} // namespace warren::ServersLogin
