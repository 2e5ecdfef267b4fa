#include "presentation/background/EnvironmentBackground.h"

#include "core/CameraExtensions.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/Daylight.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/Sand.h"

#include <algorithm>
#include <set>
#include <string>

namespace warren {

namespace {

constexpr Vector2 LiquidSpeeds[] = {{0.08f, 0.03f}, {-0.06f, 0.07f}}; // tiles a second
// What lies deeper goes along with the camera for a part of its way, as if it were far away. Only sideways: the feet of
// the cliffs stand in the liquid, and would slide on it.
constexpr float LiquidParallax[] = {0.35f, 0};

constexpr Vector2 CloudSpeed = {0.14f, -0.05f};
// On snow every shadow looks like dirt, and what glows needs no light.
constexpr float FaintLight = 0.5f;

// The land stands so much above the liquid, and the shallows surround its foot.
constexpr float LandHeight = 0.25f;
constexpr float SwellSeconds = 3.2f; // until the rim of the shallows is where it was

// Those that share the corner to the lower left of a tile, as the pictures of the shallows count them.
constexpr Coordinate TilesAroundCorner[] = {{-1, 0}, {0, 0}, {-1, -1}, {0, -1}};
constexpr unsigned AllTiles = 15;

constexpr int ShallowsReach = 2; // tiles from the ground that makes them

// A single deep tile amid the shallows would be a ring of foam around nothing.
bool IsShallow(const LevelEnvironment& environment, Coordinate tile) {
    return Sand::IsAtCoordinate(environment, tile) ||
           (!Sand::IsStillGround(environment, tile) &&
            std::ranges::all_of(DirectionHelper::Enumerator(), [&](Direction side) {
                return Sand::IsAtCoordinate(environment, tile.CoordinateInDirection(side));
            }));
}

// What is seen of the liquid around the corner of four tiles.
Rect SquareAround(Coordinate corner) {
    return {float(corner.x) - 0.5f, float(corner.y) - 0.5f - LandHeight, 1, 1};
}

constexpr Color FogLayer{0.93f, 0.96f, 1, 0.1f};

Color LiquidIn(const Daylight& daylight, Theme theme) {
    switch (theme) {
    case Theme::Hell:
        return daylight.lava;
    case Theme::Snow:
        return daylight.icyWater;
    default:
        return daylight.water;
    }
}

} // namespace

void EnvironmentBackground::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _daylight = Daylights.data();
}

Color EnvironmentBackground::GetLiquidColor(Theme theme) {
    return LiquidIn(Daylights.front(), theme);
}

Color EnvironmentBackground::ClearColor() const {
    return LiquidIn(*_daylight, _theme) * _liquidMaterialColor;
}

Color EnvironmentBackground::FoamColor(Theme theme) {
    switch (theme) {
    case Theme::Hell:
        return {1.00f, 0.77f, 0.35f, 1};
    case Theme::Snow:
        return White;
    default:
        return {0.89f, 0.98f, 1, 1};
    }
}

void EnvironmentBackground::Configure(Theme theme) {
    _theme = theme;
    const std::string name = "liquid_" + std::string(ThemeExtensions::ToAssetName(theme)) + "_";
    const SpriteCache& sprites = _levelView->GetMedia().Sprites();
    for (size_t i = 0; i < std::size(_liquids); ++i)
        _liquids[i] = sprites.Find("Sprites/Background", name + std::to_string(i));
    _daylight = _levelView->daylight ? _levelView->daylight : Daylights.data();
    _light = sprites.Find("Sprites/Background", _daylight->picture);
    const SpriteAtlas* atlas = sprites.GetSpriteAtlas("SpriteAtlases/Environment/shallows_" +
                                                      std::string(ThemeExtensions::ToAssetName(theme)));
    for (size_t frame = 0; frame < SwellFrames; ++frame) {
        for (size_t tiles = 1; tiles < _shallowsSprites[frame].size(); ++tiles)
            _shallowsSprites[frame][tiles] =
                SpriteCache::GetSpriteFromAtlas(atlas, std::to_string(tiles) + "_" + std::to_string(frame));
    }
    _sand.clear();
    _bulges.clear();
    _covered.clear();
    _shallows.clear();
    std::vector<Coordinate> grounds;
    for (const LevelEntity* entity : _levelView->Environment().AllEntities()) {
        if (entity->tileObject->IsGround())
            grounds.push_back(entity->tileObject->startCoordinate);
    }
    UpdateSandSprites(grounds);
    if (!_levelView->Environment().isEdited)
        AddBulges();
}

// A long straight shore would look as if it were cut off.
void EnvironmentBackground::AddBulges() {
    constexpr int Straight = 2; // tiles before a bulge and behind it
    constexpr int Width = 2;
    const auto isShore = [this](Coordinate sand, Direction sea) {
        const Coordinate beside = sand.CoordinateInDirection(sea);
        return _sand.contains(sand) && !_sand.contains(beside) && !_sand.contains(beside.CoordinateInDirection(sea));
    };
    for (const Coordinate sand : _sand) {
        for (const Direction sea : DirectionHelper::Enumerator()) {
            const Direction along = DirectionExtensions::Rotate(sea, true);
            if (isShore(sand.CoordinateInDirection(DirectionExtensions::Opposite(along)), sea))
                continue;
            std::vector<Coordinate> shore;
            for (Coordinate next = sand; isShore(next, sea); next = next.CoordinateInDirection(along))
                shore.push_back(next.CoordinateInDirection(sea));
            for (size_t first = Straight; first + Width + Straight <= shore.size(); first += 2 * Straight + Width)
                _bulges.insert(&shore[first], &shore[first + Width]);
        }
    }
    UpdateShallows(_bulges);
}

// Whether there is sand depends on the tiles all around.
void EnvironmentBackground::UpdateSandSprites(std::span<const Coordinate> grounds) {
    if (sandSpriteMode == SandSpriteMode::Append)
        return;
    std::set<Coordinate> changed;
    for (const Coordinate ground : grounds) {
        for (int y = -ShallowsReach; y <= ShallowsReach; ++y) {
            for (int x = -ShallowsReach; x <= ShallowsReach; ++x)
                changed.insert(ground + Coordinate(x, y));
        }
    }
    for (const Coordinate coordinate : changed) {
        if (IsShallow(_levelView->Environment(), coordinate))
            _sand.insert(coordinate);
        else
            _sand.erase(coordinate);
    }
    UpdateShallows(changed);
}

void EnvironmentBackground::UpdateShallows(const std::set<Coordinate>& changed) {
    std::vector<Coordinate> corners;
    for (const Coordinate coordinate : changed) {
        for (const Coordinate tile : TilesAroundCorner)
            corners.push_back(coordinate - tile);
    }
    std::ranges::sort(corners);
    const auto twice = std::ranges::unique(corners);
    corners.erase(twice.begin(), twice.end());

    for (const Coordinate corner : corners) {
        unsigned tiles = 0;
        for (size_t i = 0; i < std::size(TilesAroundCorner); ++i) {
            const Coordinate tile = corner + TilesAroundCorner[i];
            tiles |= _sand.contains(tile) || _bulges.contains(tile) ? 1u << i : 0;
        }
        const auto isHiding = [&](Coordinate tile) {
            return Sand::IsStillGround(_levelView->Environment(), corner + tile);
        };
        const bool isCovered = std::ranges::all_of(TilesAroundCorner, isHiding);
        if (isCovered)
            _covered.insert(corner);
        else
            _covered.erase(corner);
        if (tiles != 0 && !isCovered)
            _shallows[corner] = tiles;
        else
            _shallows.erase(corner);
    }
}

// After the sides that have no sand beside them.
std::string EnvironmentBackground::NameOfSand(Coordinate coordinate) const {
    std::string name;
    for (const Direction side : DirectionHelper::Enumerator()) {
        if (!_sand.contains(coordinate.CoordinateInDirection(side)))
            name += DirectionExtensions::ToChar(side);
    }
    return name.empty() ? "c" : name;
}

void EnvironmentBackground::ApplySandSpriteCoordinates(std::span<const SpriteNameCoordinate> sand,
                                                       Coordinate coordinateShift) {
    std::set<Coordinate> changed;
    for (const SpriteNameCoordinate& each : sand)
        changed.insert(each.coordinate + coordinateShift);
    _sand.insert(changed.begin(), changed.end());
    UpdateShallows(changed);
}

void EnvironmentBackground::PoolSandSpritesBelow(float y) {
    const std::set<Coordinate> before = _sand;
    std::erase_if(_sand, [y](Coordinate sand) { return static_cast<float>(sand.y) < y; });
    UpdateShallows(before);
}

std::vector<SpriteNameCoordinate> EnvironmentBackground::GetSandSpriteNameCoordinates() const {
    std::vector<SpriteNameCoordinate> sand;
    for (const Coordinate coordinate : _sand)
        sand.push_back({NameOfSand(coordinate), coordinate});
    return sand;
}

void EnvironmentBackground::Draw(DrawList& list) {
    const View& view = _levelView->view;
    const Rect area = {CameraExtensions::ScreenEdgeLeft(view), CameraExtensions::WorldEdgeBottom(view),
                       2 * CameraExtensions::HorizontalExtent(view), 2 * view.halfHeight};
    const auto drift = [seconds = GetScene().clock.time](Vector2 speed, const Sprite& sprite) {
        return Vector2{Wrapped(seconds * double(speed.x), double(sprite.bounds.width)),
                       Wrapped(seconds * double(speed.y), double(sprite.bounds.height))};
    };
    constexpr DrawOrder LiquidOrders[] = {OrderIn(SortingLayer::Background, 0), OrderIn(SortingLayer::Sand, 1)};
    const std::vector<Rect> open = OpenLiquid(area);
    const Color colors[] = {ClearColor(), _liquidMaterialColor};
    for (size_t i = 0; i < std::size(_liquids); ++i) {
        if (!_liquids[i])
            continue;
        const Vector2 parallax = {LiquidParallax[i] * view.center.x, 0};
        const Vector2 origin = drift(LiquidSpeeds[i], *_liquids[i]) + parallax;
        for (const Rect& part : open)
            list.AddTiled(*_liquids[i], part, origin, LiquidOrders[i], colors[i]);
    }
    if (_light)
        list.AddTiled(*_light, area, drift(CloudSpeed, *_light), OrderOf(StaticSortingOrder::Light),
                      {1, 1, 1, _theme == Theme::Snow || _theme == Theme::Hell ? FaintLight : 1});
    DrawShallows(list, area, Wrapped(GetScene().clock.time, SwellSeconds));
    if (fogMask)
        DrawFog(list, area);
}

// Row by row, without what lies below the land: nothing else in a picture takes as long as filling it from edge to
// edge.
std::vector<Rect> EnvironmentBackground::OpenLiquid(Rect area) const {
    std::vector<Rect> open;
    const Coordinate first = LevelEnvironment::CoordinateAt({area.x, area.y});
    const Coordinate last = LevelEnvironment::CoordinateAt({area.XMax(), area.YMax()}) + Coordinate(1, 1);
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

void EnvironmentBackground::DrawShallows(DrawList& list, Rect area, float seconds) const {
    const Coordinate first = LevelEnvironment::CoordinateAt({area.x, area.y});
    const Coordinate last = LevelEnvironment::CoordinateAt({area.XMax(), area.YMax()}) + Coordinate(1, 1);
    const auto moment = static_cast<size_t>(seconds / SwellSeconds * SwellFrames);
    for (auto shallows = _shallows.lower_bound(first); shallows != _shallows.end() && shallows->first <= last;) {
        const auto [corner, tiles] = *shallows;
        // Where all is shallow nothing is seen but its colour: a picture serves for a whole row.
        int width = 0;
        do {
            ++width;
            ++shallows;
        } while (tiles == AllTiles && shallows != _shallows.end() && shallows->second == AllTiles &&
                 shallows->first == corner + Coordinate(width, 0));
        if (corner.x + width <= first.x || corner.x > last.x)
            continue;
        // Each square is at a moment of its own, or the whole shore would breathe at once.
        const size_t frame = (moment + static_cast<size_t>(corner.x * 3 + corner.y * 5)) % SwellFrames;
        if (const Sprite* sprite = _shallowsSprites[frame][tiles]) {
            const Rect square = SquareAround(corner);
            list.Add(*sprite, Transform2D::Of({square.x, square.YMax()}, 0, {static_cast<float>(width), 1}),
                     OrderIn(SortingLayer::Sand, 0), _liquidMaterialColor);
        }
    }
}

// Layer over layer, each a little further out, so that it has no hard edge.
void EnvironmentBackground::DrawFog(DrawList& list, Rect area) const {
    constexpr int Layers = 8;
    constexpr float Step = 0.08f;
    for (int layer = 0; layer < Layers; ++layer) {
        const float margin = static_cast<float>(layer) * Step;
        const float left = std::clamp(fogMask->x - margin, area.x, area.XMax());
        const float right = std::clamp(fogMask->XMax() + margin, area.x, area.XMax());
        const float bottom = std::clamp(fogMask->y - margin, area.y, area.YMax());
        const float top = std::clamp(fogMask->YMax() + margin, area.y, area.YMax());
        const Rect sides[] = {{area.x, top, area.width, area.YMax() - top},
                              {area.x, area.y, area.width, bottom - area.y},
                              {area.x, bottom, left - area.x, top - bottom},
                              {right, bottom, area.XMax() - right, top - bottom}};
        for (const Rect& side : sides) {
            if (side.width > 0 && side.height > 0)
                list.AddRect(side, OrderIn(SortingLayer::Weather, 1), FogLayer);
        }
    }
}

} // namespace warren
