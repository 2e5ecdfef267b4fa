#pragma once

#include "ui/Graphic.h"

#include <vector>

namespace warren {

// Draws the highlight behind selected parts of a text.
class TextSelection final : public Graphic {
public:
    std::vector<Rect> parts; // from the upper left corner of the text; y is the lower edge, so never above 0

    void Draw(const Painter& painter) override;
};

} // namespace warren
