#include "Ground.h"

#include "Coast.h"
#include "Theme.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr float Height = 0.25f; // of the land above the liquid
constexpr float OuterRadius = 0.2f;
constexpr float InnerRadius = 0.14f;
constexpr int FoamFrames = 8;
constexpr float SecondsPerFrame = 0.15f;

enum Layer { Depth, Foam, GroundShadow, Surface, LayerCount };

Color PaintSurface(const Theme& theme, const Coast& coast, Vector2 p) {
    const Tones& tones = theme.surface;
    const float bumps = 0.05f * Smooth(0.7f, 0.1f, PointDistance(p * 6, 6));
    const float distance = coast.Distance(p) - bumps;
    Color color = Mix(tones.base, tones.light, 0.25f * Noise(p * 4, 4));
    color = Mix(color, tones.light, 0.9f * Cover(std::abs(distance + 0.07f) - 0.025f, 0.015f));
    color = Mix(tones.outline, color, Cover(distance + 0.03f));
    return Faded(color, Cover(distance));
}

Color PaintFront(const Theme& theme, const Coast& coast, Vector2 p) {
    const Tones& tones = theme.earth;
    const float distance = coast.Distance(p, Height);
    Color color = Mix(tones.dark, tones.base, Smooth(0, 0.12f, coast.Distance(p)));
    color = Mix(tones.outline, color, Cover(distance + 0.03f));
    return Faded(color, Cover(distance));
}

Color PaintShadow(const Theme& theme, const Coast& coast, Vector2 p) {
    const float distance = coast.Distance(p, Height);
    return Faded(theme.earth.outline, 0.6f * Cover(std::abs(distance) - 0.01f, 0.02f));
}

Color PaintFoam(const Theme& theme, const Coast& coast, Vector2 p, float phase) {
    const float distance = coast.Distance({p.x, p.y - Height});
    const float wave = 0.5f + 0.5f * std::sin(6.2832f * (phase + Noise(p * 4, 4, 7)));
    const float rim = Cover(distance - 0.04f - 0.03f * wave, 0.012f);
    const float ring = Cover(std::abs(distance - 0.07f - 0.09f * phase) - 0.008f, 0.01f) * (1 - phase) *
                       Smooth(0.35f, 0.5f, Noise(p * 5, 5, 3));
    return Faded(theme.foam, std::max(rim, 0.7f * ring));
}

struct Piece {
    std::string name;
    Coast coast;
};

Rect Below(Rect area, float drop) {
    area.y += drop;
    return area;
}

// The pictures of one piece, and its flip-book for all themes.
BakedAnimation AddPiece(std::vector<Painting>& paintings, const std::string& entity, const Piece& piece) {
    const Coast coast = piece.coast;
    const bool isCorner = coast.IsInnerCorner();
    const bool hasFront = coast.IsOpen(Coast::South) || piece.name == "es" || piece.name == "sw";
    BakedAnimation animation{piece.name + "_idle", SecondsPerFrame,
                             std::vector<std::vector<std::string>>(LayerCount, {"-"})};
    const auto add = [&](const Theme& theme, Layer layer, const std::string& name, Rect area, int pixelsPerTile,
                         auto paint) {
        paintings.push_back({SheetPath(entity, theme.name, layer), name, area, pixelsPerTile, std::move(paint)});
    };

    animation.framesByLayer[Surface] = {piece.name};
    if (hasFront)
        animation.framesByLayer[Depth] = animation.framesByLayer[GroundShadow] = {piece.name};
    const bool hasFoam = piece.name != "c" && piece.name != "n";
    if (hasFoam) {
        animation.framesByLayer[Foam].clear();
        for (int frame = 0; frame < FoamFrames; ++frame)
            animation.framesByLayer[Foam].push_back(piece.name + "_" + std::to_string(frame));
    }

    for (const Theme& theme : Themes) {
        const Rect around = coast.Area(isCorner ? 0.25f : 0.125f);
        add(theme, Surface, piece.name, around, PixelsPerTile,
            [&theme, coast](Vector2 p) { return PaintSurface(theme, coast, p); });
        if (hasFront) {
            const Rect front = {around.x, 0.25f, around.width, 0.25f + Height + 0.0625f};
            add(theme, Depth, piece.name, front, PixelsPerTile,
                [&theme, coast](Vector2 p) { return PaintFront(theme, coast, p); });
            add(theme, GroundShadow, piece.name, front, PixelsPerTile / 2,
                [&theme, coast](Vector2 p) { return PaintShadow(theme, coast, p); });
        }
        for (int frame = 0; hasFoam && frame < FoamFrames; ++frame) {
            add(theme, Foam, animation.framesByLayer[Foam][static_cast<size_t>(frame)],
                Below(coast.Area(0.25f), Height), PixelsPerTile / 2, [&theme, coast, frame](Vector2 p) {
                    return PaintFoam(theme, coast, p, static_cast<float>(frame) / FoamFrames);
                });
        }
    }
    return animation;
}

BakedEntity MakeEntity(std::string name) {
    BakedEntity entity{std::move(name), {"Depth", "WaterSurface", "WaterSurface", "Terrain"}, {}, {}};
    for (int layer = 0; layer < LayerCount; ++layer) {
        for (const Theme& theme : Themes)
            entity.sheetsBySkin[theme.name].push_back(SheetPath(entity.name, theme.name, layer));
    }
    entity.sheetsBySkin["universal"] = entity.sheetsBySkin["forest"];
    return entity;
}

} // namespace

void AddGround(std::vector<Painting>& paintings, BakedEntities& entities) {
    BakedEntity& ground = entities.emplace_back(MakeEntity("ground"));
    for (unsigned sides = 0; sides < 16; ++sides) {
        ground.animations.push_back(
            AddPiece(paintings, ground.name, {SidesName(sides), Coast::OfSides(sides, OuterRadius)}));
    }
    // Apart, because "es_idle" is already a tile with two open sides.
    BakedEntity& corners = entities.emplace_back(MakeEntity("ground_corners"));
    for (const InnerCorner& corner : InnerCorners) {
        corners.animations.push_back(
            AddPiece(paintings, corners.name, {corner.name, Coast::OfInnerCorner(corner.direction, InnerRadius)}));
    }
}

} // namespace warren
