#pragma once

#include "engine/Color.h"

#include <optional>

namespace warren {

struct Cue;

// How a message from the simulation is shown.
struct MessageStyle {
    float seconds;
    std::optional<Color> color = std::nullopt; // the usual text colour if empty
    float scale = 1;
    bool isLocalized = true;

    static MessageStyle Of(const Cue& message);
};

} // namespace warren
