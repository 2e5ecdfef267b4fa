#include "server/Recovery.h"

#include "engine/Files.h"
#include "server/Database.h"
#include "server/DatabaseRecovery.h"

#include <system_error>

namespace warren::Recovery {

namespace {

std::filesystem::path Beside(const std::filesystem::path& file, const char* ending) {
    return file.string() + ending;
}

bool HasContent(const std::filesystem::path& file) {
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    return !error && size > 0;
}

// Gives the file a second name. Copies it where the disk doesn't support that.
void KeepAs(const std::filesystem::path& name, const std::filesystem::path& file) {
    std::error_code error;
    std::filesystem::remove(name, error);
    std::filesystem::create_hard_link(file, name, error);
    if (error)
        std::filesystem::copy_file(file, name);
}

std::filesystem::path NewestOf(const std::filesystem::path& file) {
    for (const char* ending : {"", ".link"}) {
        if (HasContent(Beside(file, ending)))
            return Beside(file, ending);
    }
    return Beside(file, ".copy");
}

} // namespace

bool IsLost(const std::filesystem::path& file) {
    return !HasContent(file) && (HasContent(Beside(file, ".link")) || HasContent(Beside(file, ".copy")));
}

void Link(const std::filesystem::path& file) {
    const std::filesystem::path link = Beside(file, ".link");
    std::error_code error; // set if the disk doesn't support links
    if (std::filesystem::equivalent(file, link, error))
        return;
    std::filesystem::remove(link, error);
    std::filesystem::create_hard_link(file, link, error);
}

Outcome Run(const std::filesystem::path& file, const std::function<void(Database& data)>& refill) {
    const std::filesystem::path folder = Beside(file, ".new");
    const std::filesystem::path fresh = folder / file.filename();
    const std::filesystem::path log = Beside(file, "-wal");
    std::filesystem::remove_all(folder);
    std::filesystem::create_directory(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    const DatabaseRecovery::Result saved =
        DatabaseRecovery::CarryOver(NewestOf(file), log, Beside(file, ".copy"), fresh);
    {
        Database data(fresh);
        data.Transaction([&] { refill(data); });
    }
    DatabaseRecovery::RemoveOrphans(fresh);

    Outcome outcome{.damagedFile = {}, .records = saved.records, .recordsFromCopy = saved.fromCopy};
    const std::filesystem::path damaged = Files::FreeNameBeside(file, "damaged");
    if (HasContent(file)) {
        KeepAs(damaged, file);
        outcome.damagedFile = damaged;
    }
    if (HasContent(log))
        KeepAs(Beside(damaged, "-wal"), log);
    std::filesystem::rename(fresh, Beside(file, ".rescued"));
    std::filesystem::remove_all(folder);
    Finish(file);
    return outcome;
}

bool IsUnfinished(const std::filesystem::path& file) {
    return std::filesystem::exists(Beside(file, ".rescued"));
}

// Replaces the file and its backup by the recovered file. Can be called again if it was interrupted. Replaces the
// backup first: if the file is lost later, its data is recovered from the backup and the log, which must fit together.
void Finish(const std::filesystem::path& file) {
    std::filesystem::copy_file(Beside(file, ".rescued"), Beside(file, ".new.copy"),
                               std::filesystem::copy_options::overwrite_existing);
    std::filesystem::rename(Beside(file, ".new.copy"), Beside(file, ".copy"));
    std::filesystem::remove(Beside(file, "-wal"));
    std::filesystem::remove(Beside(file, "-shm"));
    std::filesystem::rename(Beside(file, ".rescued"), file);
}

} // namespace warren::Recovery
