#include "engine/DataFolder.h"

#include "engine/PerGame.h"

#include <cstdlib>
#include <pwd.h>
#include <unistd.h>
#include <utility>

namespace warren::DataFolder {

namespace {

std::filesystem::path& Overriding() {
    static PerGame<std::filesystem::path> folder;
    return *folder;
}

std::filesystem::path Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::filesystem::path Home() {
    if (std::filesystem::path home = Variable("HOME"); !home.empty())
        return home;
    const passwd* user = ::getpwuid(::getuid());
    return user ? user->pw_dir : "/";
}

} // namespace

std::filesystem::path Path() {
    if (!Overriding().empty())
        return Overriding();

    // The XDG standard says to ignore a relative path here: it would depend on the working folder.
    const std::filesystem::path data = Variable("XDG_DATA_HOME");
    return (data.is_absolute() ? data : Home() / ".local/share") / "warren";
}

void Override(std::filesystem::path folder) {
    Overriding() = std::move(folder);
}

} // namespace warren::DataFolder
