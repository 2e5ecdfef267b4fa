/*
 * Queues the images of the land and builds the entities whose animations refer to them by name.
 * AddGround goes through still and moving ground, each with 16 tiles and four inner corners. For
 * each piece, AddPiece queues paintings for all themes and returns one animation that they share.
 * Sheets, layers and frames must therefore agree in name and order.
 */
#include "Ground.h"

#include "Land.h"

namespace warren {

namespace {

constexpr float OuterRadius = 0.2f;
constexpr float InnerRadius = 0.14f;
constexpr float SecondsPerFrame = 0.15f;

// The order must match the layer names in MakeEntity, because these values also index the frames
// and determine the order of the sheets.
enum Layer { Depth, Foam, GroundShadow, Surface, LayerCount };

struct Piece {
    std::string name;
    Coast coast;
};

// Ground that moves has its own surface and front. It shares everything else with ground that stands still.
struct Kind {
    std::string entity;
    bool isMoving = false;

    std::string Sheet(const char* theme, Layer layer) const {
        // For moving "ground", Surface and Depth use "ground_moving", while Foam and GroundShadow
        // stay with "ground".
        const bool isOwn = isMoving && (layer == Surface || layer == Depth);
        return SheetPath(isOwn ? entity + "_moving" : entity, theme, layer);
    }
};

Rect Below(Rect area, float drop) {
    area.y += drop;
    return area;
}

// Adds the images of one piece for all themes, and returns its animation.
BakedAnimation AddPiece(std::vector<Painting>& paintings, const Kind& kind, const Piece& piece) {
    const Coast coast = piece.coast;
    const bool isCorner = coast.IsInnerCorner();
    // Inner corners have no open sides, so the two that point south are recognised by name. Tiles
    // with these names have an open south side anyway.
    const bool hasFront = coast.IsOpen(Coast::South) || piece.name == "es" || piece.name == "sw";
    BakedAnimation animation{piece.name + "_idle", SecondsPerFrame,
                             std::vector<std::vector<std::string>>(LayerCount, {"-"})};
    const auto add = [&](const ThemeLook& theme, Layer layer, const std::string& name, Rect area, int pixelsPerTile,
                         auto paint) {
        // Skips the layers that moving ground shares. AddGround also adds the still kind, which
        // queues the same images.
        if (!kind.isMoving || layer == Surface || layer == Depth)
            paintings.push_back({kind.Sheet(theme.name, layer), name, area, pixelsPerTile, std::move(paint)});
    };

    animation.framesByLayer[Surface] = {piece.name};
    if (hasFront) {
        animation.framesByLayer[Depth] = {piece.name + "_front"};
        animation.framesByLayer[GroundShadow] = {piece.name + "_shadow"};
    }
    // "c" has no open side, and "n" is open only at the back, where PaintFoam fades the foam out.
    const bool hasFoam = piece.name != "c" && piece.name != "n";
    if (hasFoam) {
        // Removes the placeholder "-", which would otherwise be the first frame of the foam.
        animation.framesByLayer[Foam].clear();
        for (int frame = 0; frame < FoamFrames; ++frame)
            animation.framesByLayer[Foam].push_back(piece.name + "_" + std::to_string(frame));
    }

    for (const ThemeLook& theme : ThemeLooks) {
        // Soil hangs at most 0.065 tiles over the edge, so it fits into the margin of 0.125.
        const Rect around = coast.Area(isCorner ? 0.25f : 0.125f);
        add(theme, Surface, piece.name, around, PixelsPerTile,
            [&theme, coast, paint = kind.isMoving ? PaintDeck : PaintSurface](Vector2 p) {
                return paint(theme, coast, p);
            });
        if (hasFront) {
            // Reaches from 0.25 to 0.8125. The front ends at 0.5 + LandHeight = 0.75, which leaves
            // 0.0625 for its soft edge.
            const Rect front = {around.x, 0.25f, around.width, 0.25f + LandHeight + 0.0625f};
            add(theme, Depth, piece.name + "_front", front, PixelsPerTile,
                [&theme, coast, paint = kind.isMoving ? PaintHull : PaintFront](Vector2 p) {
                    return paint(theme, coast, p);
                });
            add(theme, GroundShadow, piece.name + "_shadow", front, PixelsPerTile / 2,
                [&theme, coast](Vector2 p) { return PaintWaterline(theme, coast, p); });
        }
        for (int frame = 0; hasFoam && frame < FoamFrames; ++frame) {
            add(theme, Foam, animation.framesByLayer[Foam][static_cast<size_t>(frame)],
                Below(coast.Area(0.25f), LandHeight), PixelsPerTile / 2, [&theme, coast, frame](Vector2 p) {
                    // The phases run from 0 to 0.875. Phase 1 would look like phase 0 and make the
                    // loop pause.
                    return PaintFoam(theme, coast, p, static_cast<float>(frame) / FoamFrames);
                });
        }
    }
    return animation;
}

BakedEntity MakeEntity(const Kind& kind) {
    BakedEntity entity{
        kind.entity + (kind.isMoving ? "_moving" : ""), {"Depth", "WaterSurface", "WaterSurface", "Terrain"}, {}, {}};
    for (int layer = 0; layer < LayerCount; ++layer) {
        for (const ThemeLook& theme : ThemeLooks)
            entity.sheetsBySkin[theme.name].push_back(kind.Sheet(theme.name, static_cast<Layer>(layer)));
    }
    // Must come after the loop, which fills the sheets of "forest".
    entity.sheetsBySkin["universal"] = entity.sheetsBySkin["default"] = entity.sheetsBySkin["forest"];
    return entity;
}

// A single piece of land, as a potion creates it. It moves up and down as a whole, so it is one image.
void AddClod(std::vector<Painting>& paintings) {
    const Coast coast = Coast::OfSides(Coast::North | Coast::East | Coast::South | Coast::West, OuterRadius);
    Rect area = coast.Area(0.125f);
    // Makes room for the front, which is part of the same image here.
    area.height += LandHeight;
    for (const ThemeLook& theme : ThemeLooks) {
        // The first theme has no suffix. It is recognised by its address, so `theme` must be a
        // reference and not a copy.
        const std::string skin = &theme == ThemeLooks.data() ? "" : std::string("_") + theme.name;
        paintings.push_back({"rigs/ground_potion" + skin, "clod", area, PixelsPerTile, [&theme, coast](Vector2 p) {
                                 return Over(PaintSurface(theme, coast, p), PaintFront(theme, coast, p));
                             }});
    }
}

} // namespace

void AddGround(std::vector<Painting>& paintings, BakedEntities& entities) {
    for (const bool isMoving : {false, true}) {
        const Kind tiles{"ground", isMoving};
        BakedEntity& ground = entities.emplace_back(MakeEntity(tiles));
        // Each number is a set of open sides, from 0 (joined all around) to 15 (standing alone).
        for (unsigned sides = 0; sides < 16; ++sides) {
            ground.animations.push_back(
                AddPiece(paintings, tiles, {SidesName(sides), Coast::OfSides(sides, OuterRadius)}));
        }
        // Inner corners have an entity name of their own, because "es_idle" is already a tile with two open sides.
        const Kind joints{"ground_corners", isMoving};
        BakedEntity& corners = entities.emplace_back(MakeEntity(joints));
        for (const InnerCorner& corner : InnerCorners) {
            corners.animations.push_back(
                AddPiece(paintings, joints, {corner.name, Coast::OfInnerCorner(corner.direction, InnerRadius)}));
        }
    }
    AddClod(paintings);
}

} // namespace warren
