#include "Walls.h"

#include "Coast.h"
#include "ThemeLook.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

constexpr float Height = 0.2f;
constexpr float Margin = 0.0625f; // of outline around the body

enum class Material { Wood, Stone, Metal };

struct Wall {
    const char* name;
    Material material;
    Tones tones;
};

constexpr std::array<Wall, 3> WallKinds = {{
    {"wall_wood", Material::Wood, {Rgb(0xc48d54), Rgb(0xdfae76), Rgb(0x93643a), Rgb(0x5a381f)}},
    {"wall_stone", Material::Stone, {Rgb(0xa5aab6), Rgb(0xc8ccd5), Rgb(0x7b818f), Rgb(0x474c5b)}},
    {"wall_metal", Material::Metal, {Rgb(0x8ea6bd), Rgb(0xc4d6e6), Rgb(0x607890), Rgb(0x33465a)}},
}};

// From the closest of `count` lines across each tile, in tiles.
float LineDistance(float position, float count) {
    const float place = (position + 0.5f) * count;
    return std::abs(place - std::round(place)) / count;
}

// From the closest of the rivets that sit in the four corners of each tile.
float RivetDistance(Vector2 p) {
    const auto fromEdge = [](float position) { return std::abs(position - std::round(position)); };
    return std::hypot(0.5f - fromEdge(p.x) - 0.14f, 0.5f - fromEdge(p.y) - 0.14f);
}

// `p` lies on the ground: what is on top is drawn higher.
Color PaintTop(const Wall& wall, Vector2 p) {
    const Tones& tones = wall.tones;
    switch (wall.material) {
    case Material::Wood: {
        const float grain = Noise({p.x * 3, p.y * 21 + 0.6f * Noise(p * 3, 3, 2)}, 3, 1);
        const Color board = Mix(tones.light, tones.base, 0.25f + 0.6f * Smooth(0.45f, 0.75f, grain));
        return Mix(tones.dark, board, Smooth(0.008f, 0.022f, LineDistance(p.y, 3)));
    }
    case Material::Stone: {
        const float joint = CellBorder(p * 3, 3, 3);
        const Color stone = Mix(tones.light, tones.base, 0.2f + 0.5f * Noise(p * 6, 6, 1));
        return Mix(tones.dark, stone, 0.15f + 0.85f * Smooth(0.05f, 0.16f, joint));
    }
    case Material::Metal: {
        const float seam = std::min(LineDistance(p.x, 1), LineDistance(p.y, 1));
        const float gleam = Smooth(0.35f, 0.5f, std::abs(p.x + p.y - std::round(p.x + p.y)));
        Color plate = Mix(tones.base, tones.light, 0.35f + 0.45f * gleam);
        plate = Mix(tones.dark, plate, 0.25f + 0.75f * Smooth(0.008f, 0.02f, seam));
        const float rivet = RivetDistance(p);
        plate = Mix(tones.dark, plate, Smooth(0.045f, 0.06f, rivet));
        return Mix(tones.light, plate, Smooth(0.025f, 0.04f, rivet));
    }
    }
    return tones.base;
}

// `height` goes from 0 at the foot to 1 below the top.
Color PaintSide(const Wall& wall, float x, float height) {
    const Tones& tones = wall.tones;
    Color color = Mix(tones.dark, tones.base, 0.1f + 0.5f * height);
    switch (wall.material) {
    case Material::Wood:
        color = Mix(color, tones.dark, 0.5f * Smooth(0.5f, 0.7f, Noise({x * 15, height * 1.5f}, 15, 4)));
        return Mix(tones.outline, color, 0.25f + 0.75f * Smooth(0.01f, 0.028f, LineDistance(x, 4)));
    case Material::Stone: {
        const bool isUpper = height > 0.5f;
        const float joint = std::min(LineDistance(x + (isUpper ? 0.f : 0.25f), 2), std::abs(height - 0.5f) * Height);
        return Mix(tones.outline, color, 0.35f + 0.65f * Smooth(0.008f, 0.025f, joint));
    }
    case Material::Metal: {
        color = Mix(color, tones.light, 0.5f * Smooth(0.12f, 0.05f, std::abs(height - 0.68f)));
        return Mix(tones.outline, color, 0.3f + 0.7f * Smooth(0.008f, 0.02f, LineDistance(x, 1)));
    }
    }
    return color;
}

Color PaintWall(const Wall& wall, const Coast& coast, Vector2 p) {
    const Tones& tones = wall.tones;
    const Vector2 raised = {p.x, p.y + Height};
    const float top = coast.Distance(raised) - 0.015f;
    const float body = coast.Distance(raised, Height) - 0.015f;
    const float facing =
        coast.Distance({raised.x - 0.03f, raised.y - 0.03f}) - coast.Distance({raised.x + 0.03f, raised.y + 0.03f});

    Color side = PaintSide(wall, p.x, std::clamp(1 - top / Height, 0.f, 1.f));
    side = Mix(tones.outline, side, 0.45f + 0.55f * Smooth(0.02f, 0.08f, top)); // below the edge
    Color color = PaintTop(wall, raised);
    const float shine = Smooth(-0.05f, 0.02f, facing);
    color = Mix(color, Mix(tones.light, Rgb(0xffffff), 0.6f * shine), 0.7f * Smooth(-0.095f, -0.075f, top));
    color = Mix(side, color, Cover(top + 0.02f));
    color = Mix(tones.outline, color, Cover(body + 0.034f));
    const Color shadow = {0.1f, 0.06f, 0.19f, 0.3f * Smooth(Margin, 0, coast.Distance(p))};
    return Over(Faded(color, Cover(body)), shadow);
}

Rect WallArea(const Coast& coast) {
    Rect area = coast.Area(Margin);
    area.y -= Height;
    if (coast.IsOpen(Coast::South))
        area.height += Height + Margin;
    return area;
}

} // namespace

void AddWalls(std::vector<Painting>& paintings) {
    constexpr float Radius = 0.14f;
    for (const Wall& wall : WallKinds) {
        const std::string name = wall.name;
        const std::string folder = "SpriteAtlases/Entities/" + name;
        for (unsigned sides = 0; sides < 16; ++sides) {
            const Coast coast = Coast::OfSides(sides, Radius);
            paintings.push_back({folder, name + "_" + SidesName(sides), WallArea(coast), PixelsPerTile,
                                 [&wall, coast](Vector2 p) { return PaintWall(wall, coast, p); }});
        }
        for (const InnerCorner& corner : InnerCorners) {
            const Coast coast = Coast::OfInnerCorner(corner.direction, 0.1f);
            Rect area = coast.Area(0.125f);
            area.y -= Height;
            if (corner.direction.y > 0)
                area.height += Height;
            paintings.push_back({folder, name + "_corner_" + corner.name, area, PixelsPerTile,
                                 [&wall, coast](Vector2 p) { return PaintWall(wall, coast, p); }});
        }
    }
}

} // namespace warren
