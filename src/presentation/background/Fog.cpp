/*
 * Lays nearly transparent rectangles around a clear part of an area, without keeping any state
 * between calls.
 */
#include "presentation/background/Fog.h"

#include "presentation/SortingLayer.h"

#include <algorithm>

namespace warren {

// Draws several thin layers, each leaving a larger part clear, so that the fog has a soft edge.
void Fog::Draw(DrawList& list, Rect area, Rect clear) {
    constexpr int Layers = 8;
    constexpr float Step = 0.08f;
    // The layers add up: where all eight overlap, 1 - 0.9^8, or about 57 percent, of the picture
    // is covered.
    constexpr Color LayerColor{0.93f, 0.96f, 1, 0.1f};
    for (int layer = 0; layer < Layers; ++layer) {
        const float margin = static_cast<float>(layer) * Step;
        // Clamping keeps the sides within the area, even if the clear part lies partly or wholly
        // outside.
        const float left = std::clamp(clear.x - margin, area.x, area.XMax());
        const float right = std::clamp(clear.XMax() + margin, area.x, area.XMax());
        const float bottom = std::clamp(clear.y - margin, area.y, area.YMax());
        const float top = std::clamp(clear.YMax() + margin, area.y, area.YMax());
        // The upper and lower sides take the full width and the others only the height between
        // them, so no corner is covered twice by one layer.
        const Rect sides[] = {{area.x, top, area.width, area.YMax() - top},
                              {area.x, area.y, area.width, bottom - area.y},
                              {area.x, bottom, left - area.x, top - bottom},
                              {right, bottom, area.XMax() - right, top - bottom}};
        for (const Rect& side : sides) {
            if (side.width > 0 && side.height > 0)
                list.AddRect(side, OrderIn(SortingLayer::Weather, 1), LayerColor);
        }
    }
}

} // namespace warren
