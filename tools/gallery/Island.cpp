/*
 * Paints a fixed map of characters as a sheet, choosing the sprite for a tile by which of its
 * neighbours belong to the same body. IslandSheet checks the theme and hands over to a Painter,
 * which adds liquid, light and sand for the whole map and then the layers of each land tile.
 * Pictures carry a value of Order as their sorting key, so they needn't be added from bottom to
 * top. Map rows count from above while the sheet's y grows upwards; Add converts between the two.
 */
#include "Island.h"

#include <algorithm>
#include <array>
#include <random>

namespace warren {

namespace {

// Land is whatever isn't a dot: `#` plain, `b` and `B` breakable, `i` with ice on it, `w`, `s` and `m` with walls.
constexpr std::array<std::string_view, 12> Map = {
    "....................", //
    "...####......####...", //
    ".####ww#.###.#ii#...", //
    ".##..www######iiii#.", //
    ".##...w#......#ii##.", //
    ".#######...#...###..", //
    "..##ss##.#####..#...", //
    "..##sss#.#...#..#...", //
    "..#..s##.#.#.#.#.bbb", //
    "..#######m####..#BBB", //
    ".....###mm##........", //
    "....................",
};
// The first row sets the width for the whole map, and At relies on it, so all rows must have the
// same length.
constexpr int Columns = static_cast<int>(Map[0].size());
constexpr int Rows = static_cast<int>(Map.size());

// Runs from the bottom layer to the top one. Moving a value changes what covers what.
enum Order { Liquid, Sand, Glitter, DepthBody, Depth, Foam, Shadow, Surface, Corner, Decal, Ice, Light, Standing };

struct Cell {
    int x = 0;
    int y = 0; // rows from above
};

// Beyond the edge everything counts as water, so callers can ask for neighbours of border tiles
// without checking.
char At(Cell cell) {
    const bool isInside = cell.x >= 0 && cell.x < Columns && cell.y >= 0 && cell.y < Rows;
    return isInside ? Map[static_cast<size_t>(cell.y)][static_cast<size_t>(cell.x)] : '.';
}

// Whether the neighbour belongs to the same body.
bool Joins(Cell cell, int x, int y, std::string_view body) {
    return body.find(At({cell.x + x, cell.y + y})) != std::string_view::npos;
}

// Lists the sides where the body ends, in the fixed order n, e, s, w that the sprite names use, or
// "c" if it goes on all around. The ice in column 14 of row 2, counted from 0, has other ice only
// to the east and south, which gives "nw".
std::string OpenSides(Cell cell, std::string_view body) {
    std::string sides;
    if (!Joins(cell, 0, -1, body))
        sides += 'n';
    if (!Joins(cell, 1, 0, body))
        sides += 'e';
    if (!Joins(cell, 0, 1, body))
        sides += 's';
    if (!Joins(cell, -1, 0, body))
        sides += 'w';
    return sides.empty() ? "c" : sides;
}

// Finds the corners that OpenSides can't see: both sides join, but the tile diagonally between
// them doesn't. The ice in column 15 of row 3 has ice on all four sides, so it is "c", yet it gets
// the corners "ne" and "sw".
std::vector<std::string> InnerCorners(Cell cell, std::string_view body) {
    struct Diagonal {
        const char* name;
        int x;
        int y;
    };
    constexpr std::array<Diagonal, 4> Diagonals = {{{"nw", -1, -1}, {"ne", 1, -1}, {"es", 1, 1}, {"sw", -1, 1}}};
    std::vector<std::string> corners;
    for (const Diagonal& diagonal : Diagonals) {
        if (Joins(cell, diagonal.x, 0, body) && Joins(cell, 0, diagonal.y, body) &&
            !Joins(cell, diagonal.x, diagonal.y, body))
            corners.emplace_back(diagonal.name);
    }
    return corners;
}

// Serves for one drawing, since Draw moves the sheet out. It keeps only a reference to the
// sprites, which must outlive it.
class Painter {
public:
    Painter(const SpriteCache& sprites, std::string theme) : _sprites(sprites), _theme(std::move(theme)) {
        _sheet.size = {Columns, Rows};
    }

    Sheet Draw() {
        DrawLiquid();
        for (int y = 0; y < Rows; ++y) {
            for (int x = 0; x < Columns; ++x) {
                if (At({x, y}) != '.')
                    DrawTile({x, y});
            }
        }
        return std::move(_sheet);
    }

private:
    // Breakable tiles aren't part of this body, so ground beside them gets an edge. The plain tile
    // in column 16 of row 9 is "nesw" although a breakable one lies to its east.
    static constexpr std::string_view Ground = "#iwsm";

    void Add(const std::string& folder, const std::string& name, Cell cell, Order order, Vector2 offset = {}) {
        const Color color = {1, 1, 1, order == Sand ? 0.5f : 1.f};
        // The middle of the tile, with y turned round: row 0 of the 12 rows lands at 11.5 and row
        // 11 at 0.5.
        const Vector2 place = {static_cast<float>(cell.x) + 0.5f, static_cast<float>(Rows - cell.y) - 0.5f};
        // A sprite that isn't found is left out without an error. Standing pictures also sort by
        // row, so that those further down cover the ones behind them.
        if (const Sprite* sprite = _sprites.Find(folder, name))
            _sheet.pictures.Add(*sprite, Transform2D::Of(place + offset), {order, order == Standing ? cell.y : 0},
                                color);
    }

    // Stacks four layers of the same shape. Only the uppermost takes its order from the caller,
    // which keeps inner corners above the surface.
    void AddLand(const std::string& entity, const std::string& name, Cell cell, Order top) {
        const std::string folder = "Sprites/BakedAnimations/" + entity + "/" + entity + "_" + _theme + "_";
        Add(folder + "0_0", name + "_front", cell, Depth);
        Add(folder + "1_0", name + "_2", cell, Foam);
        Add(folder + "2_0", name + "_shadow", cell, Shadow);
        Add(folder + "3_0", name, cell, top);
    }

    void DrawLiquid() {
        const auto tile = [&](const std::string& name, Order order) {
            if (const Sprite* liquid = _sprites.Find("Sprites/Background", name))
                _sheet.pictures.AddTiled(*liquid, {0, 0, Columns, Rows}, {}, {order, 0});
        };
        tile("light", Light);
        tile("liquid_" + _theme + "_0", Liquid);
        tile("liquid_" + _theme + "_1", Glitter);
        // Sand reaches one cell beyond land. Breakable tiles touch the right edge of the map, so
        // the loop has to include the column after the last.
        for (int y = -1; y < Rows; ++y) {
            for (int x = -1; x <= Columns; ++x) {
                if (HasSand({x, y}))
                    Add("SpriteAtlases/Environment/sand_" + _theme, SandSides({x, y}), {x, y}, Sand, {-0.5f, -1.5f});
            }
        }
    }

    static bool HasSand(Cell cell) {
        for (int y = -1; y <= 1; ++y) {
            for (int x = -1; x <= 1; ++x) {
                if (At({cell.x + x, cell.y + y}) != '.')
                    return true;
            }
        }
        return false;
    }

    static std::string SandSides(Cell cell) {
        std::string sides;
        if (!HasSand({cell.x, cell.y - 1}))
            sides += 'n';
        if (!HasSand({cell.x + 1, cell.y}))
            sides += 'e';
        if (!HasSand({cell.x, cell.y + 1}))
            sides += 's';
        if (!HasSand({cell.x - 1, cell.y}))
            sides += 'w';
        return sides.empty() ? "c" : sides;
    }

    // The body below the land shows only where the south side is open. In row 10, column 5 gets
    // "w", column 11 gets "e" and those between get "c"; a tile open on both sides gets "ew".
    void DrawDepth(Cell cell) {
        const std::string sides = OpenSides(cell, Ground);
        if (sides.find('s') == std::string::npos)
            return;
        const bool isEast = sides.find('e') != std::string::npos;
        const bool isWest = sides.find('w') != std::string::npos;
        Add("SpriteAtlases/Environment/depth_" + _theme,
            isEast && isWest ? "ew"
            : isEast         ? "e"
            : isWest         ? "w"
                             : "c",
            cell, DepthBody);
    }

    // The foam follows the theme, while the plate has a skin of its own, because the icy one
    // exists as "default" here.
    void DrawPlate(Cell cell, const std::string& entity, const std::string& skin, const std::string& name) {
        const std::string folder = "Sprites/BakedAnimations/" + entity + "/" + entity + "_";
        Add(folder + _theme + "_0_0", "foam_2", cell, Foam);
        Add(folder + skin + "_1_0", name, cell, Surface);
    }

    void DrawTile(Cell cell) {
        if (At(cell) == 'b')
            return DrawPlate(cell, "ground_breakable", _theme, cell.x % 2 ? "plate" : "break_3");
        if (At(cell) == 'B')
            return DrawPlate(cell, "ground_breakable_ice", "default", cell.x % 2 ? "plate" : "break_5");
        DrawDepth(cell);
        AddLand("ground", OpenSides(cell, Ground), cell, Surface);
        for (const std::string& corner : InnerCorners(cell, Ground))
            AddLand("ground_corners", corner, cell, Corner);
        DrawDecals(cell);
        switch (At(cell)) {
        case 'i':
            DrawIce(cell);
            break;
        case 'w':
            DrawWall(cell, "w", "wall_wood");
            break;
        case 's':
            DrawWall(cell, "s", "wall_stone");
            break;
        case 'm':
            DrawWall(cell, "m", "wall_metal");
            break;
        default:
            break;
        }
    }

    void DrawDecals(Cell cell) {
        const SpriteAtlas* decals = _sprites.GetSpriteAtlas("SpriteAtlases/Decals/" + _theme);
        if (!decals || At(cell) != '#')
            return;
        // Remainders 0 and 1 give no decal, 2 gives one and 3 gives two, so about half of the
        // plain tiles stay empty.
        for (uint32_t count = _random() % 4; count > 1; --count) {
            const Sprite& decal = decals->sprites[_random() % decals->sprites.size()];
            // Yields -0.4 to 0.4 in steps of 0.01, which keeps the middle of a decal within its
            // tile.
            const auto offset = [&] { return static_cast<float>(_random() % 81) / 100 - 0.4f; };
            const float x = offset();
            Add(decals->path, decal.name, cell, Decal, {x, offset()});
        }
    }

    void DrawIce(Cell cell) {
        Add("Sprites/BakedAnimations/ground_ice/ground_ice_default_0_0", OpenSides(cell, "i"), cell, Ice);
        for (const std::string& corner : InnerCorners(cell, "i"))
            Add("Sprites/BakedAnimations/ground_ice_corners/ground_ice_corners_default_0_0", corner, cell, Ice);
    }

    // The body is the wall's own letter, so a wall ends where another material begins.
    void DrawWall(Cell cell, std::string_view body, const std::string& name) {
        const std::string folder = "SpriteAtlases/Entities/" + name;
        Add(folder, name + "_" + OpenSides(cell, body), cell, Standing);
        for (const std::string& corner : InnerCorners(cell, body))
            Add(folder, name + "_corner_" + corner, cell, Standing);
    }

    const SpriteCache& _sprites;
    std::string _theme;
    Sheet _sheet;
    // The fixed seed puts the same decals in the same places on every run.
    std::mt19937 _random{7};
};

} // namespace

Result<Sheet> IslandSheet(const SpriteCache& sprites, const std::string& theme) {
    // Looks for one piece of ground that every island needs. Without this check, a wrong theme
    // would go unnoticed, as Add skips sprites it can't find.
    if (!sprites.Find("Sprites/BakedAnimations/ground/ground_" + theme + "_3_0", "c"))
        return Failure{"there is no theme " + theme};
    return Painter(sprites, theme).Draw();
}

} // namespace warren
