/*
 * Paints each selected part as a four-cornered shape in the graphic's colour, multiplied by the
 * painter's tint.
 */
#include "ui/TextSelection.h"

#include <array>

namespace warren {

void TextSelection::Draw(const Painter& painter) {
    for (const Rect& part : parts) {
        // Measures from the lower edge instead: with a height of 100, y = -20 becomes 80.
        const float bottom = painter.size.y + part.y;
        const std::array corners = {painter.place({part.x, bottom}), painter.place({part.XMax(), bottom}),
                                    painter.place({part.XMax(), bottom + part.height}),
                                    painter.place({part.x, bottom + part.height})};
        painter.list.AddShape(corners, painter.order, GetColor() * painter.tint);
    }
}

} // namespace warren
