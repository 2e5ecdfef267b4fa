#include "server/WriteAheadLog.h"

#include "engine/Files.h"

#include <cstring>
#include <string>
#include <string_view>

namespace warren {

namespace {

constexpr uint64_t HeadSize = 32;
constexpr uint64_t PageHeadSize = 24; // number, size of the file after a commit, salt, sum

uint32_t Number(std::string_view bytes) {
    uint32_t number = 0;
    for (const char byte : bytes.substr(0, sizeof number))
        number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

// Each page continues the sum of the one before.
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

WriteAheadLog::WriteAheadLog(const std::filesystem::path& file) {
    constexpr uint64_t Step = PageHeadSize + PageSize;
    std::string bytes;
    if (Files::Read(file, bytes) || bytes.size() < HeadSize + Step)
        return;
    const std::string_view log = bytes;
    // A log is written over the one before, which had another salt.
    const bool hasHead = Sum().Plus(log.substr(0, 24)) == Sum::Read(log.substr(24));
    const bool hasSecond = log.size() >= HeadSize + 2 * Step;
    const std::string_view salt = log.substr(hasHead || !hasSecond ? 16 : HeadSize + Step + 8, 8);

    Sum before = Sum::Read(log.substr(24));
    bool isPageLost = !hasHead;
    std::map<uint32_t, uint64_t> uncommitted;
    for (uint64_t place = HeadSize; place + Step <= log.size(); place += Step) {
        const std::string_view head = log.substr(place, PageHeadSize);
        const Sum sum = Sum::Read(head.substr(16));
        const bool isWhole = head.substr(8, 8) == salt &&
                             before.Plus(head.substr(0, 8)).Plus(log.substr(place + PageHeadSize, PageSize)) == sum;
        before = sum;
        if (!isWhole) {
            isPageLost = true;
            continue;
        }
        uncommitted[Number(head)] = place + PageHeadSize;
        if (Number(head.substr(4)) == 0)
            continue;
        for (const auto& [page, newest] : uncommitted)
            placeByPage[page] = newest;
        uncommitted.clear();
        isDamaged = isDamaged || isPageLost;
    }
}

} // namespace warren
