/*
 * Reads, writes and renames files, and reports failures as error codes instead of exceptions in
 * most steps. Write fills a temporary file, syncs it, renames it over the target and then syncs
 * the folder; in this order, an interruption leaves the old content or the new under the file's
 * name, not a part. Note writes in place without these steps.
 */
#include "engine/Files.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace warren::Files {

namespace {

namespace fs = std::filesystem;

// Owns a file descriptor and closes it on every way out of a function. Copying is disabled because
// two owners would close the same number twice.
class Descriptor {
public:
    explicit Descriptor(int number) : _number(number) {}
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    ~Descriptor() {
        if (IsOpen())
            ::close(_number);
    }

    bool IsOpen() const { return _number >= 0; }
    int Number() const { return _number; }

private:
    int _number;
};

// Call this directly after the failed call, since a later one may overwrite errno.
std::error_code LastError() {
    return {errno, std::generic_category()};
}

fs::path FolderOf(const fs::path& file) {
    return file.has_parent_path() ? file.parent_path() : fs::path(".");
}

// Some file systems can't sync a folder and return EINVAL. That isn't an error.
std::error_code SyncFolder(const Descriptor& folder) {
    return ::fsync(folder.Number()) == 0 || errno == EINVAL ? std::error_code() : LastError();
}

// Creates missing parents first, by recursion that ends at an existing folder or an empty path.
// For "a/b" it makes "a", then "a/b".
std::error_code MakeFolder(const fs::path& folder) {
    std::error_code ignored;
    if (folder.empty() || fs::is_directory(folder, ignored))
        return {};
    if (const std::error_code error = MakeFolder(folder.parent_path()))
        return error;
    // Another process may have created the folder since the check above, so EEXIST counts as
    // success.
    if (::mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST)
        return LastError();

    // The entry of a new folder is stored in its parent, so the parent is what needs syncing.
    const Descriptor parent(::open(FolderOf(folder).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    return parent.IsOpen() ? SyncFolder(parent) : LastError();
}

std::error_code WriteAll(const Descriptor& file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = ::write(file.Number(), content.data(), content.size());
        // A write may accept only part of the data; the next pass continues with the rest.
        if (written >= 0)
            content.remove_prefix(static_cast<size_t>(written));
        else if (errno != EINTR)
            return LastError();
    }
    return {};
}

std::error_code Sync(const Descriptor& file) {
    return ::fsync(file.Number()) == 0 ? std::error_code() : LastError();
}

// Without an old file, the new one keeps the owner-only permissions that mkostemp gave it.
void CopyPermissions(const fs::path& from, const Descriptor& to) {
    struct stat status;
    if (::stat(from.c_str(), &status) == 0)
        (void)::fchmod(to.Number(), status.st_mode & 0777);
}

// Refusing a leading dot excludes "." and ".." as well as hidden files.
bool IsSafePart(std::string_view part) {
    if (part.empty() || part.front() == '.')
        return false;
    for (const char c : part) {
        if (static_cast<unsigned char>(c) < ' ' || c == '\\' || c == ':')
            return false;
    }
    return true;
}

} // namespace

std::error_code Read(const fs::path& file, std::string& content) {
    const Descriptor source(::open(file.c_str(), O_RDONLY | O_CLOEXEC));
    if (!source.IsOpen())
        return LastError();

    std::string all;
    struct stat information{};
    // The size only saves reallocations. The loop below reads until the end, even if the file has
    // grown meanwhile.
    if (::fstat(source.Number(), &information) == 0)
        all.reserve(static_cast<size_t>(information.st_size));
    char part[1 << 16];
    while (const ssize_t count = ::read(source.Number(), part, sizeof part)) {
        if (count > 0)
            all.append(part, static_cast<size_t>(count));
        else if (errno != EINTR)
            return LastError();
    }
    // Assigned only after a complete read, so a failure leaves the caller's string unchanged.
    content = std::move(all);
    return {};
}

std::error_code Write(const fs::path& file, std::string_view content) {
    const fs::path folderName = FolderOf(file);
    if (const std::error_code error = MakeFolder(folderName))
        return error;
    const Descriptor folder(::open(folderName.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (!folder.IsOpen())
        return LastError();

    // A unique name for each writer, in case two running games save the same file at the same time.
    std::string temporary = folderName / ".unsaved-XXXXXX";
    // mkostemp replaces the X's within `temporary`, which then holds the real name for the rename
    // and the cleanup.
    const Descriptor target(::mkostemp(temporary.data(), O_CLOEXEC));
    if (!target.IsOpen())
        return LastError();
    CopyPermissions(file, target);

    std::error_code error = WriteAll(target, content);
    // The content must be on disk before the rename, or a power failure could leave the new name
    // with incomplete content.
    if (!error)
        error = Sync(target);
    if (!error && std::rename(temporary.c_str(), file.c_str()) != 0)
        error = LastError();
    if (error) {
        ::unlink(temporary.c_str());
        return error;
    }
    // An error from here means that the file has been replaced, but the change may not survive a
    // power failure.
    return SyncFolder(folder);
}

bool IsDiskFull(std::error_code error) {
    return error == std::errc::no_space_on_device || error == std::errc::file_too_large ||
           error == std::error_code(EDQUOT, std::generic_category());
}

std::error_code Note(const fs::path& file, std::string_view content) {
    if (const std::error_code error = MakeFolder(FolderOf(file)))
        return error;
    // O_TRUNC discards the old content at once, so a failed write can leave the file empty or
    // partial.
    const Descriptor target(::open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600));
    return target.IsOpen() ? WriteAll(target, content) : LastError();
}

fs::path FreeNameBeside(const fs::path& file, std::string_view fault) {
    std::error_code error;
    const std::string name = file.string() + "." + std::string(fault);
    fs::path free = name;
    // symlink_status doesn't follow links, so a broken link also counts as a taken name. After
    // "save.damaged" comes "save.damaged-2".
    for (int number = 2; fs::exists(fs::symlink_status(free, error)); ++number)
        free = name + "-" + std::to_string(number);
    return free;
}

std::error_code SetAside(const fs::path& file, fs::path& newName) {
    std::error_code error;
    fs::path free = FreeNameBeside(file, "damaged");
    fs::rename(file, free, error);
    if (!error)
        newName = std::move(free);
    return error;
}

// Checks each part between slashes. An absolute path, a doubled slash or a trailing one produces
// an empty part and is refused, and "maps/../x" fails at its second part.
std::optional<fs::path> PathInside(const fs::path& folder, std::string_view name) {
    for (std::string_view rest = name;;) {
        const size_t slash = rest.find('/');
        if (!IsSafePart(rest.substr(0, slash)))
            return std::nullopt;
        if (slash == std::string_view::npos)
            return folder / name;
        rest.remove_prefix(slash + 1);
    }
}

} // namespace warren::Files
