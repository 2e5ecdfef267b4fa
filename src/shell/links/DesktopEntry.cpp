/*
 * Writes a desktop entry that starts this program for links in the game's scheme, and reads option
 * values back from it. `Register` compares the text from `TextFor` with the file, and after a
 * change lets a worker refresh the desktop's list. `ValueOf` searches for the quoting that
 * `TextFor` writes, so the two must change together.
 */
#include "shell/links/DesktopEntry.h"

#include "backend/AppConfig.h"
#include "backend/Worker.h"
#include "backend/records/UserAppSession.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/Resources.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace warren::DesktopEntry {

namespace {

std::filesystem::path File() {
    return DataFolder::Path().parent_path() / "applications" / "warren.desktop";
}

// Escapes an argument twice: for the quotes around it, and for the text values of desktop entries.
std::string Quoted(const std::string& argument) {
    std::string text = "\"";
    for (const char letter : argument) {
        // Four backslashes in the file become two when the text value is read, and one when the
        // quotes are. A "%" is doubled because a single one begins a field code such as "%u".
        if (letter == '\\')
            text += "\\\\\\\\";
        else if (letter == '"' || letter == '`' || letter == '$')
            text += std::string("\\\\") + letter;
        else if (letter == '%')
            text += "%%";
        else
            text += letter;
    }
    return text + "\"";
}

// Updates the list in which desktops look up the program for a link. Some desktops do this themselves.
void UpdateDatabase(std::string folder) {
    std::string name = "update-desktop-database";
    char* const arguments[] = {name.data(), folder.data(), nullptr};
    pid_t process = 0;
    // Waiting collects the ended process, so that it doesn't remain as a zombie. If the tool can't
    // be started, the list just isn't updated.
    if (posix_spawnp(&process, name.c_str(), nullptr, nullptr, arguments, environ) == 0)
        waitpid(process, nullptr, 0);
}

} // namespace

std::string TextFor(const std::filesystem::path& program, const std::vector<std::string>& arguments) {
    const AppConfig& config = AppConfig::Instance();
    const std::string& scheme = config.url.deepLinkScheme;
    std::string command = Quoted(program.string());
    for (const std::string& argument : arguments)
        command += " " + Quoted(argument);
    std::string text = "[Desktop Entry]\nType=Application\n";
    text += "Name=" + config.displayName + "\n";
    // The desktop replaces "%u" with the link, so it must not go through `Quoted`.
    text += "Exec=" + command + " %u\n";
    text += "Icon=" + Resources::PathOf("warren.svg")->string() + "\n";
    text += "Categories=Game;LogicGame;\n";
    text += "StartupWMClass=" + program.filename().string() + "\n";
    text += "MimeType=x-scheme-handler/" + scheme.substr(0, scheme.find(':')) + ";\n";
    return text;
}

std::string ValueOf(const std::string& option) {
    std::string text;
    if (Files::Read(File(), text))
        return {};
    // With "--server", this finds `"--server" "` in the command, and the value runs to the next
    // quote.
    const std::string before = Quoted(option) + " \"";
    const size_t found = text.find(before);
    const size_t begin = found + before.size();
    return found == text.npos ? std::string() : text.substr(begin, text.find('"', begin) - begin);
}

void Register(const std::vector<std::string>& arguments) {
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
    const std::filesystem::path file = File();
    const std::string text = TextFor(program, arguments);
    std::string before;
    // A file that can't be read, such as one that doesn't exist yet, counts as changed and is
    // written.
    if (error || (!Files::Read(file, before) && before == text))
        return;
    if ((error = Files::Write(file, text))) {
        Logger::Warn("DesktopEntry", "Links won't open the game: " + error.message());
        return UserAppSession::AddErrorEvent("REGISTER_DEEP_LINKING", {{"message", error.message()}});
    }
    (void)Worker::Instance().Run<bool>([folder = file.parent_path().string()] {
        // On a worker because this waits for another process. The folder is captured by value,
        // since `Register` may have returned by then.
        UpdateDatabase(folder);
        return true;
    });
}

} // namespace warren::DesktopEntry
