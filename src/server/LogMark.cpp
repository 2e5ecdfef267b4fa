#include "server/LogMark.h"

#include <fstream>
#include <sqlite3.h>

namespace warren::LogMark {

// SQLite keeps a number there for the program that a file belongs to.
bool IsLogMissing(const std::filesystem::path& file) {
    constexpr std::streamoff LastByteOfNumber = 71;
    std::ifstream stream(file, std::ios::binary);
    stream.seekg(LastByteOfNumber);
    return stream.get() == 1 && !std::filesystem::exists(file.string() + "-wal");
}

void Set(sqlite3* connection) {
    sqlite3_exec(connection, "PRAGMA application_id = 1; PRAGMA wal_checkpoint", nullptr, nullptr, nullptr);
}

void Remove(sqlite3* connection) {
    sqlite3_exec(connection, "PRAGMA application_id = 0", nullptr, nullptr, nullptr);
}

} // namespace warren::LogMark
