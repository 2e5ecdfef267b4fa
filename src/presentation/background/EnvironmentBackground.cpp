/*
 * Keeps the set of tiles with sand and draws the liquid, the sunlight and the fog around the land.
 * Watch() must come before Configure(), which picks the sprites of a theme and rebuilds the sand
 * through the stored level view. Later changes go to `_sand` first and then, with the affected
 * tiles, to Shallows, which keeps its own record of the corners and would otherwise show the old
 * sand. Draw() only reads this state, and asks Shallows which parts of the screen the land leaves
 * open.
 */
#include "presentation/background/EnvironmentBackground.h"

#include "core/CameraExtensions.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/Daylight.h"
#include "presentation/background/Fog.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/Sand.h"

#include <algorithm>
#include <set>
#include <string>

namespace warren {

namespace {

// The index is that of the layer in `_liquids`: 0 lies below the sand, 1 above it.
constexpr Vector2 LiquidSpeeds[] = {{0.08f, 0.03f}, {-0.06f, 0.07f}}; // tiles per second
// The deeper layer of liquid partly moves along with the camera, as if it were far away. It only moves sideways:
// vertically, the cliffs in the liquid would seem to slide on it.
constexpr float LiquidParallax[] = {0.35f, 0};

// Tiles per second; moves the sprite with sunlight and shadows.
constexpr Vector2 CloudSpeed = {0.14f, -0.05f};
// Strength of the light on snow, where shadows look like dirt, and on lava, which glows itself.
constexpr float FaintLight = 0.5f;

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

// Sets the default daylight at once, because ClearColor() reads it even before the first
// Configure().
void EnvironmentBackground::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _daylight = Daylights.data();
}

Color EnvironmentBackground::GetLiquidColor(Theme theme) {
    return LiquidIn(Daylights.front(), theme);
}

// Draw() tints the deeper layer with this colour too, so a place without a sprite still matches
// the liquid around it.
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
    // A level view without a daylight gets the first one, so `_daylight` is never null from here
    // on.
    _daylight = _levelView->daylight ? _levelView->daylight : Daylights.data();
    _light = sprites.Find("Sprites/Background", _daylight->picture);
    const SpriteAtlas* atlas = sprites.GetSpriteAtlas("SpriteAtlases/Environment/shallows_" +
                                                      std::string(ThemeExtensions::ToAssetName(theme)));
    // This forgets all corners of the previous level, so `_sand` has to be emptied along with it.
    _shallows.Begin(atlas);
    _sand.clear();
    std::vector<Coordinate> grounds;
    for (const LevelEntity* entity : _levelView->Environment().AllEntities()) {
        if (entity->tileObject->IsGround())
            grounds.push_back(entity->tileObject->startCoordinate);
    }
    // In Append mode this returns at once, and the level has no sand until
    // ApplySandSpriteCoordinates() adds some.
    UpdateSandSprites(grounds);
}

// A changed ground can add or remove sand up to `Reach` tiles away, so this checks all of these tiles.
void EnvironmentBackground::UpdateSandSprites(std::span<const Coordinate> grounds) {
    constexpr int Reach = 2; // tiles
    if (sandSpriteMode == SandSpriteMode::Append)
        return;
    // A set, because neighbouring grounds share most of their tiles: one ground gives 25 tiles,
    // but two side by side give 30 instead of 50.
    std::set<Coordinate> changed;
    for (const Coordinate ground : grounds) {
        for (int y = -Reach; y <= Reach; ++y) {
            for (int x = -Reach; x <= Reach; ++x)
                changed.insert(ground + Coordinate(x, y));
        }
    }
    for (const Coordinate coordinate : changed) {
        if (Sand::IsAtCoordinate(_levelView->Environment(), coordinate))
            _sand.insert(coordinate);
        else
            _sand.erase(coordinate);
    }
    // Passes all checked tiles, not just those whose sand has changed, because Shallows also
    // records which corners are covered by land.
    _shallows.Update(_levelView->Environment(), _sand, changed);
}

// Lists the sides that have no sand next to them, such as "ne"; "c" if there are none.
std::string EnvironmentBackground::NameOfSand(Coordinate coordinate) const {
    std::string name;
    for (const Direction side : DirectionHelper::Enumerator()) {
        if (!_sand.contains(coordinate.CoordinateInDirection(side)))
            name += DirectionExtensions::ToChar(side);
    }
    return name.empty() ? "c" : name;
}

// Joins the given sand with what is already there, so a tile that is given twice counts once. Only
// the coordinates are used; the names are derived again from the neighbours when they are needed.
void EnvironmentBackground::ApplySandSpriteCoordinates(std::span<const SpriteNameCoordinate> sand,
                                                       Coordinate coordinateShift) {
    std::set<Coordinate> changed;
    for (const SpriteNameCoordinate& each : sand)
        changed.insert(each.coordinate + coordinateShift);
    _sand.insert(changed.begin(), changed.end());
    _shallows.Update(_levelView->Environment(), _sand, changed);
}

void EnvironmentBackground::PoolSandSpritesBelow(float y) {
    // The old set serves as the list of changed tiles, since the removed ones can't be found in
    // `_sand` afterwards. With `y` = 3, row 2 goes and row 3 stays.
    const std::set<Coordinate> before = _sand;
    std::erase_if(_sand, [y](Coordinate sand) { return static_cast<float>(sand.y) < y; });
    _shallows.Update(_levelView->Environment(), _sand, before);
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
    // The pattern repeats after each width and height of the sprite, so wrapping there is
    // invisible and keeps the offset small and precise however long the game runs. For example,
    // 100 seconds at 0.08 are 8 tiles, which is an offset of 2 for a sprite 3 tiles wide.
    const auto drift = [seconds = GetScene().clock.time](Vector2 speed, const Sprite& sprite) {
        return Vector2{Wrapped(seconds * double(speed.x), double(sprite.bounds.width)),
                       Wrapped(seconds * double(speed.y), double(sprite.bounds.height))};
    };
    constexpr DrawOrder LiquidOrders[] = {OrderIn(SortingLayer::Background, 0), OrderIn(SortingLayer::Sand, 1)};
    const std::vector<Rect> open = _shallows.OpenLiquid(area);
    // Only the deeper layer takes the colour of the daylight. The upper one is just dimmed or
    // highlighted.
    const Color colors[] = {ClearColor(), _liquidMaterialColor};
    for (size_t i = 0; i < std::size(_liquids); ++i) {
        if (!_liquids[i])
            continue;
        // With the camera at x = 10, the deeper layer is shifted by 3.5 tiles, so it seems to have
        // moved only 6.5 tiles on the screen.
        const Vector2 parallax = {LiquidParallax[i] * view.center.x, 0};
        const Vector2 origin = drift(LiquidSpeeds[i], *_liquids[i]) + parallax;
        for (const Rect& part : open)
            list.AddTiled(*_liquids[i], part, origin, LiquidOrders[i], colors[i]);
    }
    if (_light)
        list.AddTiled(*_light, area, drift(CloudSpeed, *_light), OrderOf(StaticSortingOrder::Light),
                      {1, 1, 1, _theme == Theme::Snow || _theme == Theme::Hell ? FaintLight : 1});
    _shallows.Draw(list, area, GetScene().clock.time, _liquidMaterialColor);
    if (fogMask)
        Fog::Draw(list, area, *fogMask);
}

} // namespace warren
