#pragma once

#include <cstdint>
#include <filesystem>
#include <map>

namespace warren {

// What SQLite has written beside a database file and not yet into it. SQLite itself forgets all that follows a damaged
// page there, and says nothing.
struct WriteAheadLog {
    static constexpr uint64_t PageSize = 4096; // SQLite's own choice

    explicit WriteAheadLog(const std::filesystem::path& file);

    std::map<uint32_t, uint64_t> placeByPage; // in the log, of the newest content that was committed
    bool isDamaged = false;                   // committed pages follow one that is lost
};

} // namespace warren
