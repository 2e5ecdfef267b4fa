#pragma once

#include "engine/Color.h"
#include "engine/Component.h"

#include <string>
#include <utility>
#include <vector>

namespace warren {

// Names colours of one picture of a figure, and what to show in their place.
class SkeletonColorReplacer : public Component {
public:
    using Replacements = std::vector<std::pair<Color, Color>>; // from, to

    std::string slotName;
    std::string attachmentName;
    Replacements colorReplacements = {{{0, 0, 0, 1}, {0, 0, 0, 1}}, {White, White}};

    void ReplaceColors(Replacements replacements) { colorReplacements = std::move(replacements); }
};

} // namespace warren
