#pragma once

#include "Coast.h"
#include "ThemeLook.h"

namespace warren {

inline constexpr float LandHeight = 0.25f; // above the liquid
inline constexpr int FoamFrames = 8;       // once around the land

// What one point of a piece of land shows, by how far its edge is away.
Color PaintSurface(const ThemeLook& theme, const Coast& coast, Vector2 point);
Color PaintFront(const ThemeLook& theme, const Coast& coast, Vector2 point); // the earth below its southern edge
// Of land that moves.
Color PaintDeck(const ThemeLook& theme, const Coast& coast, Vector2 p);
Color PaintHull(const ThemeLook& theme, const Coast& coast, Vector2 p);

Color PaintWaterline(const ThemeLook& theme, const Coast& coast, Vector2 point);         // where the earth goes down
Color PaintFoam(const ThemeLook& theme, const Coast& coast, Vector2 point, float phase); // 0 to 1 is once around
Color PaintDepth(const ThemeLook& theme, const Coast& coast, Vector2 point); // the earth seen through the liquid

} // namespace warren
