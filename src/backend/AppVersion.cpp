/*
 * Holds the build's version text, and orders two versions by turning each into a list of numbers
 * and comparing the lists.
 */
#include "backend/AppVersion.h"

#include <charconv>
#include <vector>

namespace warren {

std::string_view AppVersion() {
    return WARREN_VERSION;
}

bool IsOlderVersion(std::string_view version, std::string_view other) {
    const auto numbers = [](std::string_view text) {
        std::vector<int> found;
        const char* end = text.data() + text.size();
        for (const char* at = text.data(); at < end; ++at) {
            const auto [next, error] = std::from_chars(at, end, found.emplace_back());
            if (error != std::errc())
                return std::vector<int>();
            // `next` is at the separator, which `++at` then skips, whatever character it is:
            // "1.10" gives {1, 10}.
            at = next;
        }
        return found;
    };
    return numbers(version) < numbers(other);
}

} // namespace warren
