#include "Walls.h"

#include "Coast.h"
#include "ThemeLook.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

constexpr float Margin = 0.0625f; // space for the outline around the wall, in tiles
constexpr float Lip = 0.045f;     // how far the top stands out over the front, in tiles
constexpr float Rise = 0.05f; // how far the wall covers the tile behind it; little, so that objects there stay visible
constexpr Vector2 ShadowFall = {0.17f, 0.06f};

enum class Material { Stone, Metal, Ice };

struct Wall {
    const char* name;
    Material material;
    float height; // height of the front, in tiles
    Tones tones;
};

constexpr std::array<Wall, 3> WallKinds = {{
    {"wall_stone", Material::Stone, 0.3f, {Rgb(0xa89e92), Rgb(0xc6bcae), Rgb(0x82786c), Rgb(0x4d443c)}},
    {"wall_metal", Material::Metal, 0.24f, {Rgb(0x8ea6bd), Rgb(0xc4d6e6), Rgb(0x607890), Rgb(0x33465a)}},
    {"wall_ice", Material::Ice, 0.24f, {Rgb(0x9fdcf5), Rgb(0xdff6ff), Rgb(0x5ba6d6), Rgb(0x2a5f93)}},
}};

constexpr Tones Wood = {Rgb(0xc48d54), Rgb(0xdfae76), Rgb(0x93643a), Rgb(0x5a381f)};
constexpr float WoodOutline = 0.028f;
constexpr float FencePosts = 3; // per tile, in each of the two rows
constexpr float FenceFoot = 0.44f;
constexpr float FenceHeight = 0.62f;
constexpr float FenceDepth = 0.37f; // distance between the two rows, in tiles
constexpr Rect FenceArea = {-0.5f, FenceFoot - FenceHeight - FenceDepth, 1, FenceHeight + FenceDepth};

// Distance from the nearest of `count` vertical lines per tile, in tiles.
float LineDistance(float position, float count) {
    const float place = (position + 0.5f) * count;
    return std::abs(place - std::round(place)) / count;
}

// Distance from the nearest rivet. Each tile has one in each corner.
float RivetDistance(Vector2 p) {
    const auto fromEdge = [](float position) { return std::abs(position - std::round(position)); };
    return std::hypot(0.5f - fromEdge(p.x) - 0.14f, 0.5f - fromEdge(p.y) - 0.14f);
}

// The top has four faces that rise to a point, so that it doesn't look like a floor. Returns their
// brightness, from 0 to 1.
float FacetLight(Vector2 inBlock) {
    constexpr float Point = -0.08f; // y of the tip; north of the centre, because the camera looks from the south
    const float across = 2 * inBlock.x;
    const float along = (inBlock.y - Point) / (inBlock.y < Point ? 0.5f + Point : 0.5f - Point);
    const float fromEdge = std::abs(along) - std::abs(across);
    const float side = across < 0 ? 0.85f : 0.25f;
    const float slope = along < 0 ? 1.f : 0.f;
    return std::lerp(side, slope, Smooth(-0.02f, 0.02f, fromEdge));
}

// Paints a block of the size of a tile, lit from the upper left, with a groove around it.
Color PaintBlock(const Tones& tones, Color face, Vector2 p, float groove) {
    const Vector2 inBlock = {p.x - std::round(p.x), p.y - std::round(p.y)};
    const float light = FacetLight(inBlock) - 0.5f;
    face = light > 0 ? Mix(face, Rgb(0xffffff), 0.6f * light) : Mix(face, tones.dark, -1.2f * light);
    const float toLight = 0.5f + std::min(inBlock.x, inBlock.y);
    const float toShade = 0.5f - std::max(inBlock.x, inBlock.y);
    Color color = Mix(face, tones.base, 0.6f * Smooth(0.11f, 0.09f, toShade));
    color = Mix(color, Rgb(0xffffff), 0.35f * Smooth(0.075f, 0.06f, toLight) * Smooth(0.03f, 0.05f, toShade));
    return Mix(tones.dark, color, Smooth(groove, groove + 0.015f, std::min(toLight, toShade)));
}

// `p` is a position on the ground, although the top of the wall is drawn higher.
Color PaintTop(const Wall& wall, Vector2 p) {
    const Tones& tones = wall.tones;
    switch (wall.material) {
    case Material::Stone: {
        Color face = Mix(tones.light, tones.base, 0.25f + 0.4f * Noise(p * 5, 5, 1));
        const float pit = PointDistance(p * 4, 4, 7);
        face = Mix(face, tones.dark, 0.22f * Smooth(0.15f, 0.09f, pit));
        return PaintBlock(tones, face, p, 0.014f);
    }
    case Material::Metal: {
        Color plate = PaintBlock(tones, Mix(tones.base, tones.light, 0.5f), p, 0.008f);
        const float rivet = RivetDistance(p);
        plate = Mix(tones.dark, plate, Smooth(0.045f, 0.06f, rivet));
        return Mix(tones.light, plate, Smooth(0.025f, 0.04f, rivet));
    }
    case Material::Ice: {
        // Clear ice, with slanting stripes of light.
        const float slant = p.x + p.y + 0.04f * Noise(p * 4, 4, 3);
        const float gleam = Smooth(0.3f, 0.42f, std::abs(slant - std::round(slant)));
        const float glint = Smooth(0.035f, 0.02f, std::abs(slant - 0.24f - std::round(slant - 0.24f)));
        Color face = Mix(tones.base, tones.light, 0.2f + 0.55f * gleam);
        face = Mix(face, Rgb(0xffffff), 0.6f * glint);
        return PaintBlock(tones, face, p, 0.01f);
    }
    }
    return tones.base;
}

// `height` is 0 at the bottom and 1 at the top. The side is always darker than the top: otherwise the wall would look
// flat.
Color PaintSide(const Wall& wall, float x, float height) {
    const Tones& tones = wall.tones;
    const Color color = Mix(Mix(tones.dark, tones.outline, 0.45f), tones.dark, 0.1f + 0.9f * height);
    switch (wall.material) {
    case Material::Stone: {
        constexpr float Courses = 2;
        const float course = std::min(std::floor(height * Courses), Courses - 1);
        const float inCourse = height * Courses - course;
        const float joint =
            std::min(LineDistance(x + 0.25f * course, 2), std::min(inCourse, 1 - inCourse) * wall.height / Courses);
        const Color stone = Mix(color, tones.base, 0.4f * Smooth(0.7f, 0.9f, inCourse));
        return Mix(tones.outline, stone, 0.2f + 0.8f * Smooth(0.008f, 0.022f, joint));
    }
    case Material::Metal: {
        const Color band = Mix(color, tones.base, 0.7f * Smooth(0.12f, 0.08f, std::abs(height - 0.45f)));
        return Mix(tones.outline, band, 0.3f + 0.7f * Smooth(0.008f, 0.02f, LineDistance(x, 1)));
    }
    case Material::Ice: {
        const float slant = x - 0.5f * height;
        const float gleam = Smooth(0.12f, 0.04f, std::abs(slant - std::round(slant)));
        const Color block = Mix(color, tones.base, 0.35f + 0.5f * gleam);
        return Mix(tones.outline, block, 0.35f + 0.65f * Smooth(0.006f, 0.02f, LineDistance(x, 1)));
    }
    }
    return color;
}

// How much longer the top is than a tile. Negative, because the front covers the southern part of the tile.
float TopDrop(const Wall& wall) {
    return Rise + Lip - wall.height;
}

// Converts a position on the top of the wall to a position on a whole block. If the front is visible, the top is
// shorter than a block.
Vector2 OnWholeBlock(const Wall& wall, const Coast& coast, Vector2 p) {
    if (!coast.IsOpen(Coast::South))
        return p;
    return {p.x, (p.y + 0.5f) / (1 + TopDrop(wall)) - 0.5f};
}

Color PaintWall(const Wall& wall, const Coast& coast, Vector2 p) {
    const Tones& tones = wall.tones;
    const Vector2 raised = {p.x, p.y + Rise};
    const float drop = TopDrop(wall);
    const float top = coast.Distance(raised, drop) - 0.015f;
    const float body = coast.Distance(raised, Rise) - 0.015f;
    const float facing = coast.Distance({raised.x - 0.03f, raised.y - 0.03f}, drop) -
                         coast.Distance({raised.x + 0.03f, raised.y + 0.03f}, drop);

    Color side = PaintSide(wall, p.x, std::clamp(1 - top / (wall.height - Lip), 0.f, 1.f));
    side = Mix(tones.outline, side, 0.25f + 0.75f * Smooth(0.02f, 0.09f, top)); // shadow of the top
    Color color = PaintTop(wall, OnWholeBlock(wall, coast, raised));
    const float shine = Smooth(-0.05f, 0.02f, facing);
    color = Mix(color, Mix(tones.base, Rgb(0xffffff), 0.75f * shine), 0.75f * Smooth(-0.08f, -0.06f, top));
    color = Mix(side, color, Cover(top + 0.02f));
    color = Mix(color, tones.outline, Cover(std::abs(top) - 0.014f)); // edge of the top
    color = Mix(tones.outline, color, Cover(body + 0.034f));
    return Faded(color, Cover(body));
}

// `across` goes from -1 at the left edge of the post to 1 at the right. `fromTip` is the distance
// below its tip, in tiles.
Color PaintPost(float across, float fromTip, float height) {
    constexpr float Radius = 0.5f / FencePosts;
    constexpr float TipHeight = 0.17f;
    const float width = std::pow(std::clamp(fromTip / TipHeight, 0.f, 1.f), 0.7f);
    const float edge = std::max((std::abs(across) - width) * Radius, fromTip - height);
    const bool isCut = fromTip < TipHeight + 0.04f * (1 - across * across);
    Color color = Mix(Wood.base, Wood.dark, Smooth(-0.2f, 1, across));
    color = Mix(color, Wood.light, 0.7f * Smooth(0.3f, 0.1f, std::abs(across + 0.4f)));
    if (isCut)
        color = Mix(Rgb(0xf6dcb2), Wood.light, Smooth(-0.1f, 0.2f, across));
    return Faded(Mix(Wood.outline, color, Cover(edge + WoodOutline)), Cover(edge));
}

Color PaintRail(const Coast& coast, Vector2 p) {
    constexpr float Place = 0.12f;
    constexpr float Width = 0.07f;
    constexpr float End = 0.47f;
    float edge = std::abs(p.y - Place) - Width;
    if (coast.IsOpen(Coast::West))
        edge = std::max(edge, -p.x - End);
    if (coast.IsOpen(Coast::East))
        edge = std::max(edge, p.x - End);
    const Color color = Mix(Wood.light, Wood.base, Smooth(Place - 0.02f, Place + 0.02f, p.y));
    return Faded(Mix(Wood.outline, color, Cover(edge + WoodOutline)), Cover(edge));
}

// Paints pointed posts in two rows, which are connected by a rail. A fence on the tile south of it is drawn in front.
Color PaintFence(const Coast& coast, Vector2 p) {
    const float place = (p.x + 0.5f) * FencePosts;
    const float across = (place - std::floor(place) - 0.5f) * 2;
    const float fromTip = p.y - (FenceFoot - FenceHeight);
    Color behind = PaintPost(across, fromTip + FenceDepth, FenceHeight);
    behind = Faded(Mix(behind, Wood.dark, 0.35f), behind.a);
    return Over(PaintRail(coast, p), Over(PaintPost(across, fromTip, FenceHeight), behind));
}

// The shadow on the ground beside the wall.
Color PaintShadow(const Coast& coast, Vector2 p) {
    const float distance = coast.Distance(p - ShadowFall) - 0.02f;
    return {0.1f, 0.06f, 0.19f, 0.34f * Smooth(0.05f, -0.06f, distance)};
}

Rect ShadowArea(const Coast& coast) {
    Rect area = coast.Area(0);
    area.width += coast.IsOpen(Coast::East) ? 0.25f : 0;
    area.height += coast.IsOpen(Coast::South) ? 0.125f : 0;
    return area;
}

Rect WallArea(const Coast& coast) {
    Rect area = coast.Area(Margin);
    area.y -= Rise;
    if (coast.IsOpen(Coast::South))
        area.height += Rise + Margin;
    return area;
}

void AddSides(std::vector<Painting>& paintings, const std::string& name, const std::function<Rect(const Coast&)>& area,
              const std::function<Color(const Coast&, Vector2)>& paint) {
    constexpr float Radius = 0.14f;
    const std::string folder = "SpriteAtlases/Entities/" + name;
    for (unsigned sides = 0; sides < 16; ++sides) {
        const Coast coast = Coast::OfSides(sides, Radius);
        paintings.push_back({folder, name + "_" + SidesName(sides), area(coast), PixelsPerTile,
                             [paint, coast](Vector2 p) { return paint(coast, p); }});
        paintings.push_back({folder, name + "_shadow_" + SidesName(sides), ShadowArea(coast), PixelsPerTile / 2,
                             [coast](Vector2 p) { return PaintShadow(coast, p); }});
    }
}

} // namespace

void AddWalls(std::vector<Painting>& paintings) {
    AddSides(paintings, "wall_wood", [](const Coast&) { return FenceArea; }, PaintFence);
    for (const Wall& wall : WallKinds) {
        const std::string name = wall.name;
        AddSides(paintings, name, WallArea,
                 [&wall](const Coast& coast, Vector2 p) { return PaintWall(wall, coast, p); });
        for (const InnerCorner& corner : InnerCorners) {
            const Coast coast = Coast::OfInnerCorner(corner.direction, 0.06f);
            Rect area = coast.Area(0.08f); // small enough to exclude the rivets, which the other sprites already show
            area.y -= corner.direction.y > 0 ? wall.height : Rise;
            if (corner.direction.y > 0)
                area.height += wall.height;
            paintings.push_back({"SpriteAtlases/Entities/" + name, name + "_corner_" + corner.name, area, PixelsPerTile,
                                 [&wall, coast](Vector2 p) { return PaintWall(wall, coast, p); }});
        }
    }
}

} // namespace warren
