#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// Checks and copies database files, and rebuilds damaged ones.
namespace warren::DatabaseRecovery {

// Long work calls this now and then, and ends early once it returns false.
using IsWanted = std::function<bool()>;

// Checks the whole file, including the JSON in it, which is only text to SQLite.
bool IsDamaged(const std::filesystem::path& file, const IsWanted& isWanted = {});

// Whether the write-ahead log has a damaged page, and commits after it. SQLite would drop these commits when it opens
// the file.
bool IsLogDamaged(const std::filesystem::path& file);

enum class Copied { Whole, Damaged, GivenUp };

// Copies the database as it is at one moment. Other programs and threads can go on writing. Takes long for much data.
Copied MakeCopy(const std::filesystem::path& file, const std::filesystem::path& copy, const IsWanted& isWanted = {});

// The number of a backup. Later ones have higher numbers. 0 if there is no backup.
int64_t NumberOfCopy(const std::filesystem::path& copy);

struct Result {
    int64_t records = 0;
    int64_t fromCopy = 0; // how many of `records` only the backup had
};

// Builds a new file from all records that can be read in the old file and its log. Where a table has gaps, records of
// the backup `copy` are added. Some records may refer to lost records, which RemoveOrphans() corrects. Throws a
// DatabaseError if the new file can't be written.
Result CarryOver(const std::filesystem::path& old, const std::filesystem::path& log, const std::filesystem::path& copy,
                 const std::filesystem::path& newFile);

// Deletes records that refer to lost records. If the reference is optional, only clears the reference.
void RemoveOrphans(const std::filesystem::path& file);

} // namespace warren::DatabaseRecovery
