#pragma once

#include "core/CommandLine.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The command line of tools that take pictures: WIDTHxHEIGHT LANGUAGE,LANGUAGE... FILE.png WORD...
// With `--phone`, the game behaves as on a phone.
struct PictureOrder {
    int width = 0;
    int height = 0;
    std::vector<std::string> languages;
    std::string file;
    std::vector<std::string> words;

    // Empty if the arguments are invalid. Remove other options before calling this.
    static std::optional<PictureOrder> Read(CommandLine line);
};

std::vector<std::string> SplitWords(std::string_view words, char separator);

} // namespace warren
