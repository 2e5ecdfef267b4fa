/*
 * Reads a command line such as `380x736 en,de out.png` into a size, a list of languages, a file
 * name and the words after it.
 */
#include "offscreen/PictureOrder.h"

#include "core/Device.h"

#include <cstdio>
#include <ranges>

namespace warren {

std::optional<PictureOrder> PictureOrder::Read(CommandLine line) {
    constexpr size_t BeforeWords = 3;
    // Taken out first, so that the flag isn't counted among the words.
    if (line.TakeFlag("--phone"))
        Device::PlayPhone();
    const std::vector<std::string> all = line.TakeRest();
    PictureOrder order;
    if (all.size() < BeforeWords || std::sscanf(all[0].c_str(), "%4dx%4d", &order.width, &order.height) != 2)
        return {};
    order.languages = SplitWords(all[1], ',');
    order.file = all[2];
    order.words.assign(all.begin() + BeforeWords, all.end());
    return order;
}

// Empty parts are kept: "en,,de" gives three words, the second empty.
std::vector<std::string> SplitWords(std::string_view words, char separator) {
    std::vector<std::string> all;
    for (const auto word : std::views::split(words, separator))
        all.emplace_back(word.begin(), word.end());
    return all;
}

} // namespace warren
