#include "server/WalMarker.h"

#include "server/PrivateFile.h"

#include <fstream>
#include <sqlite3.h>

namespace warren::WalMarker {

namespace {

std::filesystem::path LogOf(const std::filesystem::path& file) {
    return file.string() + "-wal";
}

} // namespace

// The marker is the file's application id, which SQLite itself doesn't use.
bool IsLogMissing(const std::filesystem::path& file) {
    constexpr std::streamoff LastByteOfNumber = 71;
    std::ifstream stream(file, std::ios::binary);
    stream.seekg(LastByteOfNumber);
    std::error_code ignored;
    const bool hasLog = std::filesystem::exists(LogOf(file)) && std::filesystem::file_size(LogOf(file), ignored) > 0;
    return stream.get() == 1 && !hasLog;
}

void Set(sqlite3* connection) {
    sqlite3_exec(connection, "PRAGMA application_id = 1; PRAGMA wal_checkpoint", nullptr, nullptr, nullptr);
}

void Remove(sqlite3* connection) {
    sqlite3_exec(connection, "PRAGMA application_id = 0", nullptr, nullptr, nullptr);
}

void LeaveEmptyLog(const std::filesystem::path& file) {
    MakePrivate(LogOf(file));
}

} // namespace warren::WalMarker
