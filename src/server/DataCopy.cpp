#include "server/DataCopy.h"

#include "server/BundleFolder.h"
#include "server/Database.h"
#include "server/DatabaseRecovery.h"
#include "server/Outbox.h"
#include "server/WalMarker.h"

#include <stdexcept>

namespace warren {

namespace {

// Copies the files of a folder. Skips files that disappear during the copying, because the running server deletes
// e-mails.
void CopyFiles(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::create_directory(to, from);
    for (const auto& file : std::filesystem::directory_iterator(from)) {
        if (file.is_directory())
            continue;
        std::error_code error;
        std::filesystem::copy_file(file, to / file.path().filename(), error);
        if (error && std::filesystem::exists(file))
            throw std::filesystem::filesystem_error("it can't be copied", file, error);
    }
}

} // namespace

void CopyData(const std::filesystem::path& data, const std::filesystem::path& copy) {
    const std::filesystem::path file = Database::FileIn(data);
    if (!std::filesystem::exists(file))
        throw std::runtime_error("there is no data in " + data.string());
    if (std::filesystem::exists(copy))
        throw std::runtime_error(copy.string() + " is there already");
    std::filesystem::create_directories(copy);
    std::filesystem::permissions(copy, std::filesystem::perms::owner_all);
    const DatabaseRecovery::Copied copied = DatabaseRecovery::MakeCopy(file, copy / file.filename());
    WalMarker::LeaveEmptyLog(copy / file.filename());
    // Only copies these two folders, because another one may contain the copy itself.
    for (const std::filesystem::path& folder : {Outbox::FolderIn(data), BundleFolder::In(data)}) {
        if (std::filesystem::is_directory(folder))
            CopyFiles(folder, copy / folder.filename());
    }
    if (copied != DatabaseRecovery::Copied::Whole)
        throw std::runtime_error("the data is damaged, and so is the copy: a server that uses it mends it");
}

} // namespace warren
