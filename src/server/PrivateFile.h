#pragma once

#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace warren {

// Everybody's mail address lies in our files, and the folder may be open to others. To open one that is there would do:
// but closing it again would end the locks that this program has on it.
inline void MakePrivate(const std::filesystem::path& file) {
    using std::filesystem::perms;
    const int created = ::open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
    if (created >= 0)
        ::close(created);
    std::error_code ignored; // it may be somebody else's
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write, ignored);
}

} // namespace warren
