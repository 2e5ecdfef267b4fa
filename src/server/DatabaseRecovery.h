#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

// What can be done for a database file that has lost some of its pages.
namespace warren::DatabaseRecovery {

// Long work asks it now and then, and ends early once the answer is no.
using IsWanted = std::function<bool()>;

// Looks at everything in it: also at what SQLite doesn't notice, since it is only text to it.
bool IsDamaged(const std::filesystem::path& file, const IsWanted& isWanted = {});

// Whether something has been committed to its log that SQLite would forget when it opens the file.
bool IsLogDamaged(const std::filesystem::path& file);

enum class Copied { Whole, Damaged, GivenUp };

// All that there is at one moment; others go on writing. Takes long.
Copied MakeCopy(const std::filesystem::path& file, const std::filesystem::path& copy, const IsWanted& isWanted = {});

// Higher the later it was made; 0 when there is none.
int64_t NumberOfCopy(const std::filesystem::path& copy);

struct Result {
    int64_t records = 0;
    int64_t fromCopy = 0; // those among them that could only be read there
};

// Makes a new file of whatever can still be read in the old one and its log, and, where a table has gaps, of what the
// copy knows. Records may refer to others that are lost. Throws a DatabaseError when the new file can't be written.
Result CarryOver(const std::filesystem::path& old, const std::filesystem::path& log, const std::filesystem::path& copy,
                 const std::filesystem::path& newFile);

// Deletes the records that refer to lost ones.
void RemoveOrphans(const std::filesystem::path& file);

} // namespace warren::DatabaseRecovery
