#pragma once

#include "engine/Color.h"

#include <array>
#include <string_view>

namespace warren {

// The light at one time of day, and the colours of the liquids in it. Characters keep their own colours, so that they
// stay visible at night.
struct Daylight {
    std::string_view picture; // name of the sprite with sunlight and shadows, which the bake tool creates
    Color veil;               // transparent colour that is drawn over everything flat
    Color water;
    Color lava; // glows at any time of day, so that players don't take it for land
    Color icyWater;
};

// The times of day that a level can have. The first is the default.
inline constexpr std::array<Daylight, 5> Daylights = {{
    {"light_noon", {1.00f, 1.00f, 1.00f, 0.00f}, {0.27f, 0.71f, 0.86f}, {0.61f, 0.16f, 0.13f}, {0.25f, 0.53f, 0.73f}},
    {"light_afternoon",
     {1.00f, 0.72f, 0.12f, 0.12f},
     {0.10f, 0.64f, 0.75f},
     {0.66f, 0.22f, 0.05f},
     {0.14f, 0.52f, 0.66f}},
    {"light_evening",
     {1.00f, 0.42f, 0.28f, 0.12f},
     {0.46f, 0.59f, 0.93f},
     {0.60f, 0.10f, 0.20f},
     {0.42f, 0.46f, 0.79f}},
    {"light_night", {0.05f, 0.32f, 0.75f, 0.15f}, {0.10f, 0.29f, 0.53f}, {0.64f, 0.16f, 0.07f}, {0.13f, 0.32f, 0.55f}},
    {"light_dawn", {1.00f, 0.72f, 0.62f, 0.08f}, {0.42f, 0.83f, 0.88f}, {0.68f, 0.20f, 0.16f}, {0.38f, 0.66f, 0.80f}},
}};

} // namespace warren
