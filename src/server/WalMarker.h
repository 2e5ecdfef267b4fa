#pragma once

#include <filesystem>

struct sqlite3;

// Stands in a data file as long as somebody uses it, and then what was saved last is only in the log beside it. So a
// file that was copied without its log says so.
namespace warren::WalMarker {

// To be asked while nobody uses it: SQLite begins a new log, and loses its hold of a file that is also read otherwise.
bool IsLogMissing(const std::filesystem::path& file);

void Set(sqlite3* connection);

// By the last who uses it.
void Remove(sqlite3* connection);

// Beside a file that nobody uses, and copied with it: so it replaces the log that another one has left where the copy
// goes, which SQLite would play into it.
void LeaveEmptyLog(const std::filesystem::path& file);

} // namespace warren::WalMarker
