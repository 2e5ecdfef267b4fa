#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

namespace warren {

class Database;

// Recovers the data of a database file that is damaged, empty or missing. These files lie beside it:
//
//     .link     a hard link to it, in case the file is deleted
//     .copy     its last backup
//     .rescued  the recovered file, until it replaces the old one
//     .damaged  the old file, kept after a recovery
//
// Only one program may use the file during a recovery.
namespace Recovery {

// Whether the file is empty or missing, although its hard link or its backup has data.
bool IsLost(const std::filesystem::path& file);

// Creates the .link file: a hard link, which still has the data if the file is deleted.
void Link(const std::filesystem::path& file);

struct Outcome {
    std::filesystem::path damagedFile; // empty if the old file was lost
    int64_t records = 0;
    int64_t recordsFromCopy = 0; // how many of `records` only the backup had
};

// Replaces the file by a new one, with everything that can be read in the old file, in its log and in its last backup.
// `refill` adds the content that ships with the program. If this fails or the program is killed, either the old file is
// still there, or IsUnfinished() returns true.
Outcome Run(const std::filesystem::path& file, const std::function<void(Database& data)>& refill);

// Whether a recovery was interrupted at its end. Finish() must then be called before the file is opened.
bool IsUnfinished(const std::filesystem::path& file);
void Finish(const std::filesystem::path& file);

} // namespace Recovery

} // namespace warren
