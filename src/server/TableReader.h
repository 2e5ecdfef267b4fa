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

// Reads the tables of an SQLite file page by page. Skips damaged pages, where SQLite itself would stop.
class TableReader {
public:
    explicit TableReader(const std::filesystem::path& file) : TableReader(file, file.string() + "-wal") {}

    // Uses this write-ahead log instead of the one beside the file.
    TableReader(const std::filesystem::path& file, const std::filesystem::path& log);

    using Value = std::variant<std::monostate, int64_t, std::string>; // the backend's tables have no other types
    struct Row {
        int64_t number = 0; // the row's rowid; 0 in tables without rowids
        std::vector<Value> values;
    };
    using Use = std::function<void(const Row& row)>;

    // The version of the schema. 0 if it can't be read.
    uint32_t Version() const;

    // The first page of each table, by the table's name.
    std::map<std::string, uint32_t> FirstPages() const;

    // Returns false if rows may be missing, because a page is damaged.
    bool ForEachRow(uint32_t firstPage, const Use& use) const;

private:
    std::string ReadPage(uint32_t number) const;
    std::string ReadRecord(std::string_view cell, uint64_t size, bool hasNumbers) const;
    // ReadFrom() and ReadCell() also read the child pages. They return false if any of the pages is damaged.
    bool ReadFrom(uint32_t page, const Use& use, std::set<uint32_t>& seen) const;
    bool ReadCell(std::string_view cell, char pageType, const Use& use, std::set<uint32_t>& seen) const;

    mutable std::ifstream _file;
    mutable std::ifstream _logFile;
    WriteAheadLog _log;
    uint64_t _size;
};

} // namespace warren
