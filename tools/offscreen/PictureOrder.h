#pragma once

#include "core/CommandLine.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What a program that takes pictures of the game is told: WIDTHxHEIGHT LANGUAGE,LANGUAGE... FILE.png WORD...
// With `--phone` the game takes this for one.
struct PictureOrder {
    int width = 0;
    int height = 0;
    std::vector<std::string> languages;
    std::string file;
    std::vector<std::string> words;

    // None when it says something else. Other options have been taken out before.
    static std::optional<PictureOrder> Read(CommandLine line);
};

std::vector<std::string> SplitWords(std::string_view words, char separator);

} // namespace warren
