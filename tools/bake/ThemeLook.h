/*
 * Defines the colours of the three themes, as a table that is available at compile time. Each
 * theme combines a kind of soil with tones for its surface, earth and liquid.
 */
#pragma once

#include "Brush.h"

#include <array>

namespace warren {

// Four shades of one material.
struct Tones {
    Color base;
    Color light;
    Color dark;
    Color outline;
};

enum class Soil { Grass, Rock, Snow };

struct ThemeLook {
    const char* name;
    Soil soil;
    Tones surface;
    Tones earth;
    Tones liquid; // `liquid.outline` is the colour of the deepest liquid
    Color foam;
    Color sand; // the ground that is visible through shallow liquid
};

// The values have no names, so their order must follow the members of ThemeLook and Tones. A
// further theme also needs a larger array size; a size without a matching entry would compile and
// leave a theme whose name is null.
inline constexpr std::array<ThemeLook, 3> ThemeLooks = {{
    {"forest",
     Soil::Grass,
     {Rgb(0x8fce5c), Rgb(0xb2e07a), Rgb(0x6cae48), Rgb(0x3c7a3a)},
     {Rgb(0xa8754a), Rgb(0xc4925f), Rgb(0x7d5535), Rgb(0x553720)},
     {Rgb(0x46b6dc), Rgb(0x7fd4ee), Rgb(0x2b8fc2), Rgb(0x1f74a8)},
     Rgb(0xe4f9ff),
     Rgb(0x9df5da)},
    {"hell",
     Soil::Rock,
     {Rgb(0x7b5068), Rgb(0x9a6b80), Rgb(0x5d3a52), Rgb(0x36203a)},
     {Rgb(0x55324a), Rgb(0x6e4560), Rgb(0x3c2236), Rgb(0x26131f)},
     {Rgb(0x9c2a20), Rgb(0xff9a35), Rgb(0x6a181d), Rgb(0x4a0f18)},
     Rgb(0xffc45a),
     Rgb(0xff7a1f)},
    {"snow",
     Soil::Snow,
     {Rgb(0xe9f3fb), Rgb(0xffffff), Rgb(0xc6dcee), Rgb(0x7295b8)},
     {Rgb(0x8fb0cd), Rgb(0xaecae2), Rgb(0x6b8fb0), Rgb(0x4a6d90)},
     {Rgb(0x3f86bb), Rgb(0x6fb0dc), Rgb(0x2c6799), Rgb(0x1e5180)},
     Rgb(0xffffff),
     Rgb(0x9fe9f7)},
}};

} // namespace warren
