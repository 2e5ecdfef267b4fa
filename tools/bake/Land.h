#pragma once

#include "Coast.h"
#include "ThemeLook.h"

namespace warren {

inline constexpr float LandHeight = 0.25f; // above the liquid, in tiles
inline constexpr int FoamFrames = 8;       // number of frames in the foam animation

// These functions return the colour at one point of a piece of land.
Color PaintSurface(const ThemeLook& theme, const Coast& coast, Vector2 point);
Color PaintFront(const ThemeLook& theme, const Coast& coast, Vector2 point); // the earth below the southern edge
// The surface and the front of ground that moves.
Color PaintDeck(const ThemeLook& theme, const Coast& coast, Vector2 p);
Color PaintHull(const ThemeLook& theme, const Coast& coast, Vector2 p);

Color PaintWaterline(const ThemeLook& theme, const Coast& coast, Vector2 point); // where the earth enters the liquid
// `phase` is the progress of the animation, from 0 to 1.
Color PaintFoam(const ThemeLook& theme, const Coast& coast, Vector2 point, float phase);
// The earth that is visible through the liquid.
Color PaintDepth(const ThemeLook& theme, const Coast& coast, Vector2 point);

} // namespace warren
