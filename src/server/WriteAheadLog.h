#pragma once

#include <cstdint>
#include <filesystem>
#include <map>

namespace warren {

// SQLite's write-ahead log: pages that were committed, but not yet written to the database file. If a page is damaged,
// SQLite itself silently ignores all pages after it.
struct WriteAheadLog {
    static constexpr uint64_t PageSize = 4096; // in bytes; SQLite's default

    explicit WriteAheadLog(const std::filesystem::path& file);

    std::map<uint32_t, uint64_t> offsetByPage; // offset in the log of each page's last committed content
    bool isDamaged = false;                    // there are commits after a damaged page
};

} // namespace warren
