#include "presentation/background/Shallows.h"

#include "engine/Wrapped.h"
#include "engine/graphics/SpriteCache.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/Sand.h"

#include <algorithm>
#include <string>

namespace warren {

namespace {

// The four tiles around a corner. The corner has the coordinate of the tile to its upper right. The index of a tile in
// this array is the tile's bit in the names of the sprites.
constexpr Coordinate TilesAroundCorner[] = {{-1, 0}, {0, 0}, {-1, -1}, {0, -1}};
constexpr unsigned AllTiles = 15;

// The square of liquid around a corner. It is shifted down, because the land stands above the liquid.
Rect SquareAround(Coordinate corner) {
    constexpr float LandHeight = 0.25f;
    return {float(corner.x) - 0.5f, float(corner.y) - 0.5f - LandHeight, 1, 1};
}

Coordinate FirstCorner(Rect area) {
    return LevelEnvironment::CoordinateAt({area.x, area.y});
}

Coordinate LastCorner(Rect area) {
    return LevelEnvironment::CoordinateAt({area.XMax(), area.YMax()}) + Coordinate(1, 1);
}

} // namespace

void Shallows::Begin(const SpriteAtlas* pictures) {
    _covered.clear();
    _tiles.clear();
    for (size_t frame = 0; frame < SwellFrames; ++frame) {
        for (size_t tiles = 1; tiles <= AllTiles; ++tiles)
            _sprites[frame][tiles] =
                SpriteCache::GetSpriteFromAtlas(pictures, std::to_string(tiles) + "_" + std::to_string(frame));
    }
}

void Shallows::Update(const LevelEnvironment& environment, const std::set<Coordinate>& sand,
                      const std::set<Coordinate>& changed) {
    std::set<Coordinate> corners;
    for (const Coordinate coordinate : changed) {
        for (const Coordinate tile : TilesAroundCorner)
            corners.insert(coordinate - tile);
    }
    for (const Coordinate corner : corners) {
        unsigned tiles = 0;
        for (size_t i = 0; i < std::size(TilesAroundCorner); ++i)
            tiles |= sand.contains(corner + TilesAroundCorner[i]) ? 1u << i : 0;
        _covered.erase(corner);
        _tiles.erase(corner);
        const bool isCovered = std::ranges::all_of(
            TilesAroundCorner, [&](Coordinate tile) { return Sand::IsStillGround(environment, corner + tile); });
        if (isCovered)
            _covered.insert(corner);
        else if (tiles != 0)
            _tiles[corner] = tiles;
    }
}

// Skips the liquid below the land, because filling the whole screen takes longer than anything else in a frame.
std::vector<Rect> Shallows::OpenLiquid(Rect area) const {
    std::vector<Rect> open;
    const Coordinate first = FirstCorner(area);
    const Coordinate last = LastCorner(area);
    for (int y = first.y; y <= last.y; ++y) {
        const Rect row = SquareAround({first.x, y});
        const float bottom = std::max(row.y, area.y);
        const float height = std::min(row.YMax(), area.YMax()) - bottom;
        float left = area.x;
        const auto addUpTo = [&](float right) {
            if (right > left && height > 0)
                open.push_back({left, bottom, right - left, height});
        };
        for (auto corner = _covered.lower_bound({first.x, y});
             corner != _covered.end() && *corner <= Coordinate(last.x, y); ++corner) {
            const Rect covered = SquareAround(*corner);
            addUpTo(covered.x);
            left = covered.XMax();
        }
        addUpTo(area.XMax());
    }
    return open;
}

void Shallows::Draw(DrawList& list, Rect area, double time, Color color) const {
    constexpr float SwellSeconds = 3.2f; // duration of one swell of the water
    const Coordinate first = FirstCorner(area);
    const Coordinate last = LastCorner(area);
    const auto moment = static_cast<size_t>(Wrapped(time, SwellSeconds) / SwellSeconds * SwellFrames);
    for (auto next = _tiles.lower_bound(first); next != _tiles.end() && next->first <= last;) {
        const auto [corner, tiles] = *next;
        // A sprite with sand on all four tiles is plain, so a whole row of such squares is drawn as one stretched
        // sprite.
        int width = 0;
        do {
            ++width;
            ++next;
        } while (tiles == AllTiles && next != _tiles.end() && next->second == AllTiles &&
                 next->first == corner + Coordinate(width, 0));
        if (corner.x + width <= first.x || corner.x > last.x)
            continue;
        // Each square starts at another frame, so that the shore doesn't move in unison.
        const size_t frame = (moment + static_cast<size_t>(corner.x * 3 + corner.y * 5)) % SwellFrames;
        if (const Sprite* sprite = _sprites[frame][tiles]) {
            const Rect square = SquareAround(corner);
            list.Add(*sprite, Transform2D::Of({square.x, square.YMax()}, 0, {static_cast<float>(width), 1}),
                     OrderIn(SortingLayer::Sand, 0), color);
        }
    }
}

} // namespace warren
