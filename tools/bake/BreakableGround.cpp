#include "BreakableGround.h"

#include "Land.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

constexpr float SecondsPerFoamFrame = 0.15f;
constexpr int BreakFrames = 9; // the last frame is empty
constexpr float SecondsPerBreakFrame = 0.15f;

struct Plate {
    Tones tones;
    bool isIce = false;
};

constexpr Plate Ice = {{Rgb(0xa8e8ff), Rgb(0xeafbff), Rgb(0x6fc3e6), Rgb(0x3f87b0)}, true};
constexpr Plate Biscuit = {{Rgb(0xf2d29c), Rgb(0xfdebc8), Rgb(0xb47b41), Rgb(0x6b4123)}};

// The distance to the nearest crack between two pieces.
float PieceBorder(Vector2 p) {
    constexpr std::array<Vector2, 6> Middles = {
        {{-0.27f, -0.25f}, {0.17f, -0.3f}, {0.33f, 0.07f}, {-0.04f, 0.05f}, {-0.31f, 0.21f}, {0.13f, 0.36f}}};
    float first = 4;
    float second = 4;
    for (const Vector2 middle : Middles) {
        const float distance = std::hypot(p.x - middle.x, p.y - middle.y);
        second = std::min(second, std::max(first, distance));
        first = std::min(first, distance);
    }
    return (second - first) / 2;
}

// Positive where a part of the rim has crumbled off.
float Crumbled(Vector2 p) {
    constexpr float Radius = 0.13f;
    constexpr std::array<Vector2, 5> Middles = {
        {{0.49f, -0.17f}, {-0.5f, 0.06f}, {-0.02f, 0.52f}, {0.5f, 0.5f}, {-0.12f, -0.52f}}};
    float deepest = -1;
    for (const Vector2 middle : Middles)
        deepest = std::max(deepest, Radius - std::hypot(p.x - middle.x, p.y - middle.y));
    return deepest;
}

// Makes the plate shake while it breaks: the frames are shifted to the left and to the right in turn.
float Wobble(float broken) {
    constexpr float Width = 0.035f;
    const int frame = static_cast<int>(std::lround(broken * BreakFrames));
    return frame == 0 ? 0 : frame % 2 == 0 ? Width : -Width;
}

// `broken` goes from 0 to 1: first the cracks open, then each piece shrinks and sinks. The cracks are transparent from
// the beginning: otherwise the plate would look like solid paving.
Color PaintPlate(const Plate& plate, Vector2 p, float broken) {
    static const Coast Edge = Coast::OfSides(15, 0.17f);
    constexpr float Thickness = 0.14f;
    constexpr int Steps = 12;
    const Tones& tones = plate.tones;
    p.y -= 0.2f * broken * broken;
    p.x -= Wobble(broken);
    const float gap = 0.022f + 0.05f * broken + 0.15f * broken * broken;
    const auto top = [&](Vector2 point) {
        return std::max({Edge.Distance(point) + 0.02f + gap / 2, gap - PieceBorder(point), Crumbled(point)});
    };
    float side = top(p);
    for (int i = 1; i <= Steps; ++i)
        side = std::min(side, top({p.x, p.y - Thickness * static_cast<float>(i) / Steps}));

    const float distance = top(p);
    Color color = Mix(tones.base, tones.light, 0.5f * Noise(p * 7, 97, 2));
    if (plate.isIce) {
        const float stripe = std::abs(p.x + p.y - 0.1f);
        color = Mix(color, tones.light, 0.7f * Smooth(0.02f, 0, stripe - 0.07f));
    }
    color = Mix(color, tones.light, Smooth(-0.07f, -0.05f, distance));
    const float crack = PieceBorder(p) + 0.01f * Noise(p * 9, 97, 4);
    color = Mix(color, tones.light, 0.8f * Smooth(0.06f, 0.045f, crack));
    color = Mix(tones.outline, color, 0.1f + 0.9f * Smooth(0.018f, 0.032f, crack));
    color = Mix(tones.dark, color, Cover(distance + 0.012f));
    const Color front = Mix(tones.dark, tones.outline, 0.45f);
    color = Mix(front, color, Cover(distance));
    color = Mix(tones.outline, color, Cover(side + 0.02f));
    return Faded(color, Cover(side) * Smooth(1, 0.6f, broken));
}

void AddPlate(std::vector<Painting>& paintings, BakedEntities& entities, const std::string& name, bool isIce) {
    BakedEntity& entity = entities.emplace_back();
    entity.name = name;
    entity.sortingLayers = {"WaterSurface", "Terrain"};
    BakedAnimation idle{"idle", SecondsPerFoamFrame, {{}, {"plate"}}};
    BakedAnimation breaking{isIce ? "break_ice" : "break", SecondsPerBreakFrame, {{"-"}, {}}};
    for (int frame = 0; frame < FoamFrames; ++frame)
        idle.framesByLayer[0].push_back("foam_" + std::to_string(frame));
    for (int frame = 0; frame + 1 < BreakFrames; ++frame)
        breaking.framesByLayer[1].push_back("break_" + std::to_string(frame));
    breaking.framesByLayer[1].emplace_back("-");

    const std::string plateSheet = SheetPath(name, "default", 1); // all themes share the sprites of the plate
    for (const ThemeLook& theme : ThemeLooks) {
        const std::string foamSheet = SheetPath(name, theme.name, 0);
        entity.sheetsBySkin[theme.name] = {foamSheet, plateSheet};
        for (int frame = 0; frame < FoamFrames; ++frame) {
            paintings.push_back({foamSheet,
                                 idle.framesByLayer[0][static_cast<size_t>(frame)],
                                 {-0.75f, -0.75f, 1.5f, 1.75f},
                                 PixelsPerTile / 2,
                                 [&theme, frame](Vector2 p) {
                                     static const Coast Edge = Coast::OfSides(15, 0.2f);
                                     const float phase = static_cast<float>(frame) / FoamFrames;
                                     return PaintFoam(theme, Edge, {p.x, p.y + 0.14f}, phase);
                                 }});
        }
    }
    const Plate& plate = isIce ? Ice : Biscuit;
    const auto add = [&](const std::string& picture, float broken) {
        paintings.push_back(
            {plateSheet, picture, {-0.5f, -0.5f, 1, 1.4375f}, PixelsPerTile, [&plate, broken](Vector2 p) {
                 return PaintPlate(plate, p, broken);
             }});
    };
    add("plate", 0);
    for (int frame = 0; frame + 1 < BreakFrames; ++frame) {
        add(breaking.framesByLayer[1][static_cast<size_t>(frame)],
            static_cast<float>(frame + 1) / static_cast<float>(BreakFrames));
    }
    entity.sheetsBySkin["universal"] = entity.sheetsBySkin["default"] = entity.sheetsBySkin["forest"];
    entity.animations = {std::move(idle), std::move(breaking)};
}

} // namespace

void AddBreakableGround(std::vector<Painting>& paintings, BakedEntities& entities) {
    AddPlate(paintings, entities, "ground_breakable", false);
    AddPlate(paintings, entities, "ground_breakable_ice", true);
}

} // namespace warren
