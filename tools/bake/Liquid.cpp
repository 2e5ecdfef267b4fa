#include "Liquid.h"

#include "Land.h"

#include "presentation/background/Daylight.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// The number of tiles after which each layer repeats. Together they repeat after 48, which is too many to notice.
constexpr int BodyTiles = 16;
constexpr int GlitterTiles = 12;
constexpr int Resolution = 48;

// Paints the liquid mostly white, because the game multiplies it by the colour for the time of day.
Color PaintBody(const ThemeLook& theme, Vector2 p) {
    constexpr int Tiles = BodyTiles;
    const Vector2 bent = {p.x + 0.6f * Noise(p, Tiles, 1), p.y + 0.6f * Noise(p, Tiles, 2)};
    const float deep = PointDistance(bent * 0.5f, Tiles / 2, 3); // distance from the centre of a dark spot
    const Color base = theme.liquid.base;
    const Color dark = theme.liquid.dark;
    return Mix(White, {dark.r / base.r, dark.g / base.g, dark.b / base.b}, 0.5f * Smooth(0.5f, 0.1f, deep));
}

// Paints irregular lines of light. On lava, they are the glowing gaps between the plates of its crust.
Color PaintGlitter(const ThemeLook& theme, Vector2 p) {
    constexpr int Tiles = GlitterTiles;
    const bool isLava = theme.soil == Soil::Rock;
    const float cells = isLava ? 1 : 1.5f; // per tile
    const Vector2 bent = {p.x * cells + 0.35f * Noise(p * 2, 2 * Tiles, 3),
                          p.y * cells + 0.35f * Noise(p * 2, 2 * Tiles, 4)};
    const float line = CellBorder(bent, static_cast<int>(Tiles * cells), 5);
    const float strength = Smooth(0.4f, 0.75f, Noise(p * 1.25f, Tiles * 5 / 4, 6));
    if (!isLava)
        return Faded(theme.foam, 0.2f * strength * Smooth(0.11f, 0.04f, line));
    const Color halo = Faded(Mix(theme.liquid.base, theme.liquid.light, 0.5f), 0.45f * Smooth(0.3f, 0.03f, line));
    const Color vein = Faded(theme.liquid.light, Smooth(0.065f, 0.025f, line));
    return Faded(Over(vein, halo), strength);
}

// Paints the shallows in the square between the centres of four tiles. `tiles` has a bit for each tile with sand.
// The rim always crosses the border to the next square at its middle. So neighbouring squares fit together, even if
// they show different frames of the animation.
Color PaintShallows(const ThemeLook& theme, unsigned tiles, float phase, Vector2 p) {
    const float east = Smooth(0, 1, p.x);
    const float south = Smooth(0, 1, p.y);
    const float shares[] = {(1 - east) * (1 - south), east * (1 - south), (1 - east) * south, east * south};
    float reached = 0;
    for (unsigned i = 0; i < std::size(shares); ++i)
        reached += tiles & 1u << i ? shares[i] : 0;

    constexpr float Pi = std::numbers::pi_v<float>;
    const float freedom = std::pow(std::sin(Pi * p.x) * std::sin(Pi * p.y), 2.f);
    const float swell = std::sin(2 * Pi * (phase + 0.6f * Noise(p * 2, 2, 8)));
    const float height = std::popcount(tiles) == 2 ? 0.13f : 0.07f; // corners get lower waves, to avoid spikes
    const float depth = 0.5f - reached + height * freedom * swell;  // negative in shallow places
    const float bed = 0.22f * Smooth(0.05f, -0.05f, depth) + 0.24f * Smooth(-0.08f, -0.5f, depth);
    const float rim = Smooth(0.09f, 0.01f, std::abs(depth)) * (0.35f + 0.3f * Noise(p * 2, 2, 9));
    return Over(Faded(theme.foam, rim), Faded(theme.sand, bed));
}

// Paints shadows of clouds and slight differences of colour, which cover everything flat.
Color PaintLight(const Daylight& daylight, Vector2 p) {
    constexpr int Size = 8;
    const float light = 0.65f * Noise(p * 0.5f, Size / 2, 21) + 0.35f * Noise(p, Size, 22) - 0.5f;
    const Color tone = light > 0 ? Rgb(0xfff3c4) : Rgb(0x2b1c50);
    return Over(Faded(tone, std::min(0.55f * std::abs(light), 0.16f)), daylight.veil);
}

void AddShallows(std::vector<Painting>& paintings, const ThemeLook& theme) {
    for (unsigned tiles = 1; tiles < 16; ++tiles) {
        for (int frame = 0; frame < FoamFrames; ++frame) {
            const float phase = static_cast<float>(frame) / FoamFrames;
            paintings.push_back({std::string("SpriteAtlases/Environment/shallows_") + theme.name,
                                 std::to_string(tiles) + "_" + std::to_string(frame),
                                 {0, 0, 1, 1},
                                 40,
                                 [&theme, tiles, phase](Vector2 p) { return PaintShallows(theme, tiles, phase, p); }});
        }
    }
}

void AddDepths(std::vector<Painting>& paintings, const ThemeLook& theme) {
    const std::string folder = std::string("SpriteAtlases/Environment/depth_") + theme.name;
    const auto add = [&](const char* name, const Coast& coast) {
        paintings.push_back({folder, name, {-0.5f, 0.5f, 1, 1}, Resolution, [&theme, coast](Vector2 p) {
                                 return PaintDepth(theme, coast, p);
                             }});
    };
    constexpr float Radius = 0.2f;
    add("c", Coast::OfSides(Coast::South, Radius));
    add("e", Coast::OfSides(Coast::South | Coast::East, Radius));
    add("w", Coast::OfSides(Coast::South | Coast::West, Radius));
    add("ew", Coast::OfSides(Coast::South | Coast::East | Coast::West, Radius));

    // The land to the south covers most of this image, so the darker liquid is only visible beside the land.
    const auto addCorner = [&](const char* name, bool isWest, bool isEast) {
        paintings.push_back({folder, name, {-0.75f, 0.5f, 1.5f, 0.5f}, Resolution, [&theme, isWest, isEast](Vector2 p) {
                                 const float beside = std::abs(p.x) - 0.5f;
                                 const bool isShown = p.x < 0 ? isWest : isEast;
                                 const float shade = Smooth(0.2f, 0, beside) * Smooth(1, 0.5f, p.y);
                                 return Faded(theme.liquid.outline, isShown && beside > 0 ? 0.4f * shade : 0);
                             }});
    };
    addCorner("corner_sw", true, false);
    addCorner("corner_es", false, true);
    addCorner("corner_sw_es", true, true);
}

} // namespace

void AddLiquid(std::vector<Painting>& paintings) {
    const std::string folder = "Sprites/Background";
    for (const Daylight& daylight : Daylights) {
        paintings.push_back({folder, std::string(daylight.picture), {0, 0, 8, 8}, 16, [&daylight](Vector2 p) {
                                 return PaintLight(daylight, p);
                             }});
    }
    for (const ThemeLook& theme : ThemeLooks) {
        const std::string name = theme.name;
        paintings.push_back({folder, "liquid_" + name + "_0", {0, 0, BodyTiles, BodyTiles}, 16, [&theme](Vector2 p) {
                                 return PaintBody(theme, p);
                             }});
        paintings.push_back(
            {folder, "liquid_" + name + "_1", {0, 0, GlitterTiles, GlitterTiles}, Resolution, [&theme](Vector2 p) {
                 return PaintGlitter(theme, p);
             }});
        AddShallows(paintings, theme);
        AddDepths(paintings, theme);
    }
}

} // namespace warren
