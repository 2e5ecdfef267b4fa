#pragma once

#include "engine/Color.h"
#include "engine/Component.h"

#include <string>
#include <utility>
#include <vector>

namespace warren {

// Stores which colours to replace in one sprite of a character.
class SkeletonColorReplacer : public Component {
public:
    using Replacements = std::vector<std::pair<Color, Color>>; // pairs of old and new colour

    std::string slotName;
    std::string attachmentName;
    Replacements colorReplacements = {{{0, 0, 0, 1}, {0, 0, 0, 1}}, {White, White}};

    void ReplaceColors(Replacements replacements) { colorReplacements = std::move(replacements); }
};

} // namespace warren
