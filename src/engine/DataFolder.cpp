#include "engine/DataFolder.h"

#include <cstdlib>
#include <pwd.h>
#include <unistd.h>
#include <utility>

namespace warren::DataFolder {

namespace {

std::filesystem::path overriding;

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
    if (!overriding.empty())
        return overriding;

    // The standard tells programs to ignore a relative path here: it would move with the working folder.
    const std::filesystem::path data = Variable("XDG_DATA_HOME");
    return (data.is_absolute() ? data : Home() / ".local/share") / "warren";
}

void Override(std::filesystem::path folder) {
    overriding = std::move(folder);
}

} // namespace warren::DataFolder
