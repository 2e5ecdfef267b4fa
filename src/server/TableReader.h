#pragma once

#include "server/WriteAheadLog.h"

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace warren {

// Reads the tables of an SQLite file page by page. SQLite stops at the first one that is damaged; this leaves it out.
class TableReader {
public:
    explicit TableReader(const std::filesystem::path& file) : TableReader(file, file.string() + "-wal") {}

    // With the log of another file, of which this one is a copy.
    TableReader(const std::filesystem::path& file, const std::filesystem::path& log);

    using Value = std::variant<std::monostate, int64_t, std::string>; // our tables have no others
    struct Row {
        int64_t number = 0; // its rowid, in tables that have them
        std::vector<Value> values;
    };
    using Use = std::function<void(const Row& row)>;

    // The schema's version; 0 when that is lost.
    uint32_t Version() const;

    // The page with which each table begins, by name.
    std::map<std::string, uint32_t> FirstPages() const;

    // False when there may have been more.
    bool ForEachRow(uint32_t firstPage, const Use& use) const;

private:
    std::string ReadPage(uint32_t number) const;
    std::string ReadRecord(std::string_view cell, uint64_t size, bool hasNumbers) const;
    // Both read what lies below too, and say whether it was whole.
    bool ReadFrom(uint32_t page, const Use& use, std::set<uint32_t>& seen) const;
    bool ReadCell(std::string_view cell, char pageType, const Use& use, std::set<uint32_t>& seen) const;

    mutable std::ifstream _file;
    mutable std::ifstream _logFile;
    WriteAheadLog _log;
    uint64_t _size;
};

} // namespace warren
