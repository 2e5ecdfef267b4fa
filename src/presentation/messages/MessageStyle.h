#pragma once

#include "engine/Color.h"

#include <optional>

namespace warren {

struct Cue;

// How the messages of the simulation are shown.
struct MessageStyle {
    float seconds;
    std::optional<Color> color = std::nullopt; // none for that of plain text
    float scale = 1;
    bool isLocalized = true;

    static MessageStyle Of(const Cue& message);
};

} // namespace warren
