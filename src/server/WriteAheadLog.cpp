#include "server/WriteAheadLog.h"

#include <cstring>
#include <fstream>
#include <string>
#include <string_view>

namespace warren {

namespace {

constexpr uint64_t HeadSize = 32;
constexpr uint64_t PageHeadSize = 24; // the page's number, the size of the file after a commit, salt and checksum

uint32_t Number(std::string_view bytes) {
    uint32_t number = 0;
    for (const char byte : bytes.substr(0, sizeof number))
        number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

// A page's checksum, which continues that of the page before.
struct Sum {
    uint32_t even = 0;
    uint32_t odd = 0;

    static Sum Read(std::string_view bytes) { return {Number(bytes), Number(bytes.substr(4))}; }

    Sum Plus(std::string_view bytes) const {
        Sum sum = *this;
        for (; !bytes.empty(); bytes.remove_prefix(8)) {
            uint32_t pair[2];
            std::memcpy(pair, bytes.data(), sizeof pair);
            sum.even += pair[0] + sum.odd;
            sum.odd += pair[1] + sum.even;
        }
        return sum;
    }
    bool operator==(const Sum&) const = default;
};

} // namespace

// Reads page by page, because the log may be larger than the memory.
WriteAheadLog::WriteAheadLog(const std::filesystem::path& file) {
    constexpr uint64_t Step = PageHeadSize + PageSize;
    std::ifstream log(file, std::ios::binary);
    std::string start(HeadSize + Step + PageHeadSize, '\0'); // includes the header of the second page
    log.read(start.data(), static_cast<std::streamsize>(start.size()));
    const auto size = static_cast<uint64_t>(log.gcount());
    if (size < HeadSize + Step)
        return;
    // Finds the salt that marks the pages of this log. A new log overwrites the previous one, whose pages have another
    // salt.
    const std::string_view head = start;
    const bool hasHead = Sum().Plus(head.substr(0, 24)) == Sum::Read(head.substr(24));
    const bool hasSecond = size == start.size();
    const std::string_view salt = head.substr(hasHead || !hasSecond ? 16 : HeadSize + Step + 8, 8);

    Sum before = Sum::Read(head.substr(24));
    bool isPageLost = !hasHead;
    std::map<uint32_t, uint64_t> uncommitted;
    std::string bytes(Step, '\0');
    log.clear();
    log.seekg(HeadSize);
    for (uint64_t offset = HeadSize; log.read(bytes.data(), Step); offset += Step) {
        const std::string_view page = bytes;
        const Sum sum = Sum::Read(page.substr(16));
        const bool isWhole =
            page.substr(8, 8) == salt && before.Plus(page.substr(0, 8)).Plus(page.substr(PageHeadSize)) == sum;
        before = sum;
        if (!isWhole) {
            isPageLost = true;
            continue;
        }
        uncommitted[Number(page)] = offset + PageHeadSize;
        if (Number(page.substr(4)) == 0)
            continue;
        for (const auto& [number, newest] : uncommitted)
            offsetByPage[number] = newest;
        uncommitted.clear();
        isDamaged = isDamaged || isPageLost;
    }
}

} // namespace warren
