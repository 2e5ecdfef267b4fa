#pragma once

#include "ui/Graphic.h"

#include <vector>

namespace warren {

// Draws the highlight behind selected parts of a text.
class TextSelection final : public Graphic {
public:
    std::vector<Rect> parts; // relative to the upper left corner of the text; y grows upwards, so it is negative

    void Draw(const Painter& painter) override;
};

} // namespace warren
