#include "server/TableReader.h"

#include <array>
#include <stdexcept>
#include <utility>

namespace warren {

namespace {

constexpr uint64_t PageSize = WriteAheadLog::PageSize;
constexpr uint64_t FileHeadSize = 100; // size in bytes of the header at the beginning of the file

// Removes `count` bytes from the front, and returns them. If there are too few, the file is damaged; throws the same
// exception as std::string_view::substr().
std::string_view Take(std::string_view& bytes, uint64_t count) {
    if (count > bytes.size())
        throw std::out_of_range("the record ends too early");
    const std::string_view taken = bytes.substr(0, count);
    bytes.remove_prefix(count);
    return taken;
}

int64_t ToNumber(std::string_view bytes) {
    const bool isNegative = !bytes.empty() && static_cast<signed char>(bytes[0]) < 0;
    uint64_t number = isNegative ? ~uint64_t(0) : 0;
    for (const char byte : bytes)
        number = number << 8 | static_cast<unsigned char>(byte);
    return static_cast<int64_t>(number);
}

uint32_t TakePageNumber(std::string_view& bytes) {
    return static_cast<uint32_t>(ToNumber(Take(bytes, 4)));
}

// Reads one of SQLite's integers of variable length. Each byte has seven bits of the number, and its highest bit says
// whether another byte follows. A ninth byte has eight bits of the number.
uint64_t TakeVarint(std::string_view& bytes) {
    uint64_t number = 0;
    for (int i = 0; i < 8; ++i) {
        const auto byte = static_cast<unsigned char>(Take(bytes, 1)[0]);
        number = number << 7 | (byte & 127);
        if (byte < 128)
            return number;
    }
    return number << 8 | static_cast<unsigned char>(Take(bytes, 1)[0]);
}

TableReader::Value TakeValue(uint64_t type, std::string_view& bytes) {
    constexpr std::array<uint64_t, 7> NumberSizes = {0, 1, 2, 3, 4, 6, 8};
    constexpr uint64_t Zero = 8;
    constexpr uint64_t One = 9;
    constexpr uint64_t EmptyText = 13;
    if (type == 0)
        return {};
    if (type < NumberSizes.size())
        return ToNumber(Take(bytes, NumberSizes[type]));
    if (type == Zero || type == One)
        return static_cast<int64_t>(type - Zero);
    if (type < EmptyText || type % 2 == 0)
        throw std::out_of_range("no table has such values");
    return std::string(Take(bytes, (type - EmptyText) / 2));
}

// Splits a record into its values. A record begins with the types of its values.
std::vector<TableReader::Value> ToValues(std::string_view record) {
    std::string_view bytes = record;
    std::string_view types = Take(bytes, TakeVarint(record));
    TakeVarint(types);
    std::vector<TableReader::Value> values;
    while (!types.empty())
        values.push_back(TakeValue(TakeVarint(types), bytes));
    return values;
}

// A table is a tree of pages. Branches have the numbers of the pages below them, leaves have the rows. In tables
// without rowids, branches have rows, too.
enum PageType : char { BranchWithRows = 2, Branch = 5, LeafWithoutNumbers = 10, Leaf = 13 };

bool IsBranch(char type) {
    return type == Branch || type == BranchWithRows;
}

struct PageHead {
    char type = 0;
    uint16_t cellCount = 0;
    uint32_t lastPage = 0;        // a branch's last child page, which no cell names
    std::string_view cellOffsets; // offsets of the cells in the page
};

uint16_t TakeOffset(std::string_view& bytes) {
    return static_cast<uint16_t>(ToNumber(Take(bytes, 2)));
}

PageHead ToPageHead(std::string_view bytes) {
    PageHead head;
    head.type = Take(bytes, 1)[0];
    if (!IsBranch(head.type) && head.type != Leaf && head.type != LeafWithoutNumbers)
        throw std::out_of_range("the page is of no table");
    Take(bytes, 2); // skips the offset of free space
    head.cellCount = static_cast<uint16_t>(ToNumber(Take(bytes, 2)));
    Take(bytes, 3); // skips the offset of the cells, and a counter
    if (IsBranch(head.type))
        head.lastPage = TakePageNumber(bytes);
    head.cellOffsets = bytes;
    return head;
}

} // namespace

TableReader::TableReader(const std::filesystem::path& file, const std::filesystem::path& log)
    : _file(file, std::ios::binary), _logFile(log, std::ios::binary), _log(log) {
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    _size = (error ? 0 : size) + PageSize * _log.offsetByPage.size();
}

uint32_t TableReader::Version() const {
    constexpr uint64_t VersionOffset = 60;
    constexpr std::string_view Begin = "SQLite format 3";
    try {
        const std::string page = ReadPage(1);
        std::string_view version = std::string_view(page).substr(VersionOffset);
        return page.starts_with(Begin) ? TakePageNumber(version) : 0;
    } catch (const std::out_of_range&) {
        return 0;
    }
}

std::map<std::string, uint32_t> TableReader::FirstPages() const {
    std::map<std::string, uint32_t> pages;
    ForEachRow(1, [&pages](const Row& row) {
        enum { Type, Name, Table, FirstPage, Count };
        if (row.values.size() > FirstPage && row.values[Type] == Value("table") &&
            std::holds_alternative<std::string>(row.values[Name]) &&
            std::holds_alternative<int64_t>(row.values[FirstPage]))
            pages[std::get<std::string>(row.values[Name])] =
                static_cast<uint32_t>(std::get<int64_t>(row.values[FirstPage]));
    });
    return pages;
}

bool TableReader::ForEachRow(uint32_t firstPage, const Use& use) const {
    std::set<uint32_t> seen;
    return ReadFrom(firstPage, use, seen);
}

std::string TableReader::ReadPage(uint32_t number) const {
    const auto logged = _log.offsetByPage.find(number);
    const bool isLogged = logged != _log.offsetByPage.end();
    std::ifstream& file = isLogged ? _logFile : _file;
    file.clear();
    file.seekg(static_cast<std::streamoff>(isLogged ? logged->second : (uint64_t(number) - 1) * PageSize));
    std::string page(PageSize, '\0');
    if (number == 0 || !file.read(page.data(), PageSize))
        throw std::out_of_range("the file ends before the page");
    return page;
}

// If a record is too long for its page, the rest is in further pages, each of which begins with the number of the next.
std::string TableReader::ReadRecord(std::string_view cell, uint64_t size, bool hasNumbers) const {
    constexpr uint64_t NextSize = 4;
    constexpr uint64_t Least = (PageSize - 12) * 32 / 255 - 23;
    const uint64_t most = hasNumbers ? PageSize - 35 : (PageSize - 12) * 64 / 255 - 23;
    if (size <= most)
        return std::string(Take(cell, size));
    if (size > _size)
        throw std::out_of_range("the record is longer than the file");
    const uint64_t fitting = Least + (size - Least) % (PageSize - NextSize);
    std::string record(Take(cell, fitting <= most ? fitting : Least));
    uint32_t next = TakePageNumber(cell);
    while (record.size() < size) {
        const std::string page = ReadPage(next);
        std::string_view rest = page;
        next = TakePageNumber(rest);
        record += rest.substr(0, size - record.size());
    }
    return record;
}

bool TableReader::ReadFrom(uint32_t page, const Use& use, std::set<uint32_t>& seen) const {
    if (!seen.insert(page).second)
        return false;
    std::string bytes;
    PageHead head;
    try {
        bytes = ReadPage(page);
        head = ToPageHead(std::string_view(bytes).substr(page == 1 ? FileHeadSize : 0));
    } catch (const std::out_of_range&) {
        return false;
    }
    bool isWhole = true;
    for (uint32_t i = 0; i < head.cellCount; ++i) {
        try {
            const std::string_view cell = std::string_view(bytes).substr(TakeOffset(head.cellOffsets));
            isWhole = ReadCell(cell, head.type, use, seen) && isWhole;
        } catch (const std::out_of_range&) {
            isWhole = false;
        }
    }
    return (!IsBranch(head.type) || ReadFrom(head.lastPage, use, seen)) && isWhole;
}

bool TableReader::ReadCell(std::string_view cell, char pageType, const Use& use, std::set<uint32_t>& seen) const {
    const bool isWhole = !IsBranch(pageType) || ReadFrom(TakePageNumber(cell), use, seen);
    if (pageType == Branch)
        return isWhole;
    const uint64_t size = TakeVarint(cell);
    Row row;
    if (pageType == Leaf)
        row.number = static_cast<int64_t>(TakeVarint(cell));
    row.values = ToValues(ReadRecord(cell, size, pageType == Leaf));
    use(row);
    return isWhole;
}

} // namespace warren
