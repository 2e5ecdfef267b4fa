/*
 * Queues the images of the ice and builds one entity for its tiles and melting, and another for
 * its inner corners. PaintIce colours all of them, including the melting frames, which shrink and
 * fade its result. Each entity has a single sheet that all skins share.
 */
#include "Ice.h"

#include "Coast.h"
#include "ThemeLook.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

Color PaintIce(const Coast& coast, Vector2 p) {
    const Color light = Rgb(0xf4fdff);
    const Color deep = Rgb(0x6fc3e6);
    // The noise is never negative, so it only moves the edge inwards. This is why tiles need no
    // margin around them.
    const float distance = coast.Distance(p) + 0.03f * Noise(p * 4, 4, 1);
    // The reflections are continuous across tiles, because their pattern repeats with each tile.
    const float across = p.x + p.y + 0.04f * Noise(p * 3, 3, 2);
    // Distance to the nearest whole number, from 0 to 0.5. Below 0.1 lies a wide reflection, and
    // around 0.2 a thin one. They don't overlap, so their strengths never add up.
    const float stripe = std::abs(across - std::round(across));
    Color color = Mix(Rgb(0xa8e8ff), deep, 0.3f * Noise(p * 3, 3, 5));
    color = Mix(color, light,
                0.65f * Smooth(0.02f, 0, stripe - 0.1f) + 0.5f * Smooth(0.02f, 0, std::abs(stripe - 0.2f) - 0.025f));
    // Positive at edges that face the upper left, where the first point is farther out than the
    // second.
    const float facing = coast.Distance({p.x - 0.03f, p.y - 0.03f}) - coast.Distance({p.x + 0.03f, p.y + 0.03f});
    color = Mix(color, facing > 0 ? light : deep, 0.85f * Smooth(-0.1f, -0.075f, distance));
    color = Mix(Rgb(0x4a9cc4), color, Cover(distance + 0.03f));
    return Faded(color, Cover(distance)); // opaque inside, because overlapping pieces would be darker if transparent
}

BakedEntity MakeEntity(const std::string& name) {
    BakedEntity entity{name, {"Bottom"}, {}, {}};
    for (const char* skin : {"default", "universal", "forest", "hell", "snow"})
        entity.sheetsBySkin[skin] = {SheetPath(name, "default", 0)};
    return entity;
}

void AddPiece(std::vector<Painting>& paintings, BakedEntity& entity, const std::string& name, const Coast& coast) {
    entity.animations.push_back({name + "_idle", 1, {{name}}});
    // An inner corner needs a margin, because its area would be empty without one.
    paintings.push_back({SheetPath(entity.name, "default", 0), name, coast.Area(coast.IsInnerCorner() ? 0.125f : 0),
                         PixelsPerTile, [coast](Vector2 p) { return PaintIce(coast, p); }});
}

// Melting ice has no joints, because its neighbours aren't joined to it any more.
void AddMelting(std::vector<Painting>& paintings, BakedEntity& entity) {
    constexpr int Frames = 6;
    BakedAnimation burn{"burn", 0.085f, {{}}};
    for (int frame = 0; frame < Frames; ++frame) {
        const std::string name = "burn_" + std::to_string(frame);
        // Runs from 1/7 to 6/7, so the first frame already differs from intact ice and the last is
        // still visible, with an opacity of 0.4.
        const float melted = static_cast<float>(frame + 1) / (Frames + 1);
        burn.framesByLayer[0].push_back(name);
        paintings.push_back(
            {SheetPath(entity.name, "default", 0), name, {-0.5f, -0.5f, 1, 1}, PixelsPerTile / 2, [melted](Vector2 p) {
                 static const Coast Piece = Coast::OfSides(15, 0.24f);
                 const float size = 1 - 0.6f * melted;
                 // Enlarging the coordinates shrinks the picture: at size 0.5, the point 0.25
                 // shows what was at 0.5.
                 const Color ice = PaintIce(Piece, p * (1 / size));
                 // The blue takes over the alpha of the ice, so that the surroundings stay
                 // transparent.
                 return Faded(Mix(ice, Faded(Rgb(0x7fd4ee), ice.a), melted), 1 - 0.7f * melted);
             }});
    }
    // Ends with a frame that has no painting, so nothing remains of the ice.
    burn.framesByLayer[0].emplace_back("-");
    entity.animations.push_back(std::move(burn));
}

} // namespace

void AddIce(std::vector<Painting>& paintings, BakedEntities& entities) {
    BakedEntity ice = MakeEntity("ground_ice");
    for (unsigned sides = 0; sides < 16; ++sides)
        AddPiece(paintings, ice, SidesName(sides), Coast::OfSides(sides, 0.24f));
    AddMelting(paintings, ice);
    entities.push_back(std::move(ice));

    // A separate entity, because "es_idle" and the other corner names already belong to tiles.
    BakedEntity corners = MakeEntity("ground_ice_corners");
    for (const InnerCorner& corner : InnerCorners)
        AddPiece(paintings, corners, corner.name, Coast::OfInnerCorner(corner.direction, 0.1f));
    entities.push_back(std::move(corners));
}

} // namespace warren
