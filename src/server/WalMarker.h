#pragma once

#include <filesystem>

struct sqlite3;

// Marks a database file while a program uses it. The latest commits are then only in the write-ahead log beside it, so
// this reveals a file that was copied without its log.
namespace warren::WalMarker {

// Whether the file was copied without its log. Call this before SQLite opens the file: SQLite would create a new log,
// and would lose its locks when this function closes the file.
bool IsLogMissing(const std::filesystem::path& file);

void Set(sqlite3* connection);

// Removes the marker that Set() has put on the file. Call this when the last program closes the file.
void Remove(sqlite3* connection);

// Creates an empty log beside a closed database file, so that both are copied together. Otherwise an old log might
// remain in the target folder, and SQLite would apply it to the copy.
void LeaveEmptyLog(const std::filesystem::path& file);

} // namespace warren::WalMarker
