#pragma once

#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace warren {

// Creates the file for its owner only, since it holds e-mail addresses. Never opens an existing file: closing it would
// release the locks that this process has on it.
inline void MakePrivate(const std::filesystem::path& file) {
    using std::filesystem::perms;
    const int created = ::open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
    if (created >= 0)
        ::close(created);
    std::error_code ignored; // the file may belong to another user
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write, ignored);
}

} // namespace warren
