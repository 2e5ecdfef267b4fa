#include "Liquid.h"

#include "Land.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// After how many tiles the two layers repeat: together only after 48, which nobody sees.
constexpr int BodyTiles = 16;
constexpr int GlitterTiles = 12;
constexpr int Resolution = 48;

Color PaintBody(const ThemeLook& theme, Vector2 p) {
    constexpr int Tiles = BodyTiles;
    const Vector2 bent = {p.x + 0.5f * Noise(p * 1.5f, Tiles * 3 / 2, 1),
                          p.y + 0.5f * Noise(p * 1.5f, Tiles * 3 / 2, 2)};
    const float deep = PointDistance(bent * 0.5f, Tiles / 2, 3); // from the middle of a dark spot
    return Mix(theme.liquid.base, theme.liquid.dark, 0.5f * Smooth(0.5f, 0.1f, deep));
}

// Nets of light, broken into loose strokes. On lava they glow between the plates of its crust.
Color PaintGlitter(const ThemeLook& theme, Vector2 p) {
    constexpr int Tiles = GlitterTiles;
    const bool isLava = theme.soil == Soil::Rock;
    const float cells = isLava ? 1 : 1.5f; // a tile
    const Vector2 bent = {p.x * cells + 0.35f * Noise(p * 2, 2 * Tiles, 3),
                          p.y * cells + 0.35f * Noise(p * 2, 2 * Tiles, 4)};
    const float line = CellBorder(bent, static_cast<int>(Tiles * cells), 5);
    const float strength = Smooth(0.4f, 0.75f, Noise(p * 1.25f, Tiles * 5 / 4, 6));
    if (!isLava)
        return Faded(theme.liquid.light, 0.55f * strength * Smooth(0.11f, 0.04f, line));
    const Color halo = Faded(Mix(theme.liquid.base, theme.liquid.light, 0.5f), 0.45f * Smooth(0.3f, 0.03f, line));
    const Color vein = Faded(theme.liquid.light, Smooth(0.065f, 0.025f, line));
    return Faded(Over(vein, halo), strength);
}

// Its pivot is the upper left corner of its tile. It reaches to the middle of its neighbours and fades on the way, so
// that all together are even inside and have no edge that one could see. What lies beside it makes no difference to
// that.
Color PaintSand(const ThemeLook& theme, Vector2 p) {
    const auto fade = [](float fromMiddle) {
        const float wave = std::cos(std::min(std::abs(fromMiddle), 1.f) * std::numbers::pi_v<float> / 2);
        return wave * wave;
    };
    return Faded(theme.sand, 0.36f * fade(p.x - 0.5f) * fade(p.y - 0.5f));
}

// Clouds pass, and no meadow is the same green everywhere: laid over land and liquid alike.
Color PaintLight(Vector2 p) {
    constexpr int Size = 8;
    const float light = 0.65f * Noise(p * 0.5f, Size / 2, 21) + 0.35f * Noise(p, Size, 22) - 0.5f;
    const Color tone = light > 0 ? Rgb(0xfff3c4) : Rgb(0x2b1c50);
    return Faded(tone, std::min(0.55f * std::abs(light), 0.16f));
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

    // The land south of it stands in the way; only at its sides something of the depth is left.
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
    paintings.push_back({folder, "light", {0, 0, 8, 8}, 16, PaintLight});
    for (const ThemeLook& theme : ThemeLooks) {
        const std::string name = theme.name;
        paintings.push_back(
            {folder, "liquid_" + name + "_0", {0, 0, BodyTiles, BodyTiles}, Resolution / 2, [&theme](Vector2 p) {
                 return PaintBody(theme, p);
             }});
        paintings.push_back(
            {folder, "liquid_" + name + "_1", {0, 0, GlitterTiles, GlitterTiles}, Resolution, [&theme](Vector2 p) {
                 return PaintGlitter(theme, p);
             }});
        for (unsigned sides = 0; sides < 16; ++sides) {
            paintings.push_back({"SpriteAtlases/Environment/sand_" + name,
                                 SidesName(sides),
                                 {-0.5f, -0.5f, 2, 2},
                                 Resolution / 2,
                                 [&theme](Vector2 p) { return PaintSand(theme, p); }});
        }
        AddDepths(paintings, theme);
    }
}

} // namespace warren
