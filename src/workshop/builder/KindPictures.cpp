#include "workshop/builder/KindPictures.h"

#include "level/LevelFactory.h"
#include "play/LevelGame.h"
#include "presentation/EntityDisplays.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/background/EnvironmentBackground.h"
#include "workshop/builder/EntityOutsideLevel.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace warren {

namespace {

constexpr int PixelsPerTile = 96;
constexpr Rect Room = {-1, -0.7f, 2, 2.3f}; // space for one object in the texture, in tiles from the object's center
constexpr float SmallestSide = 2.f / 3; // in tiles; sprites aren't cut out smaller, so that small objects look small
constexpr int Columns = 10;
constexpr float LongerThanAnyIdle = 60; // seconds

Vector2 PlaceOf(size_t index) {
    const size_t column = index % Columns;
    const size_t row = index / Columns;
    return {static_cast<float>(column) * Room.width - Room.x, static_cast<float>(row) * Room.height - Room.y};
}

// Draws the liquid below a river, which would be hardly visible without it.
void DrawLiquid(DrawList& list, Vector2 center, Theme theme) {
    list.AddRect({center.x - 0.5f, center.y - 0.5f, 1, 1}, {}, EnvironmentBackground::GetLiquidColor(theme));
}

// The smallest rectangle around all visible vertices.
Rect BoundsOf(const DrawList& list) {
    Vector2 min = {std::numeric_limits<float>::max(), std::numeric_limits<float>::max()};
    Vector2 max = min * -1;
    for (const DrawVertex& vertex : list.Vertices()) {
        if (vertex.color[3] == 0)
            continue;
        min = {std::min(min.x, vertex.position.x), std::min(min.y, vertex.position.y)};
        max = {std::max(max.x, vertex.position.x), std::max(max.y, vertex.position.y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// Returns a square sprite with the visible part of an object. `place` is the object's center.
Sprite CutOut(const RenderTexture& sheet, Rect seen, Vector2 place) {
    const float side = std::max({seen.width, seen.height, SmallestSide});
    const Vector2 corner = {seen.x + (seen.width - side) / 2, seen.y + (seen.height - side) / 2};
    Sprite picture = sheet.AsSprite({corner.x - place.x, corner.y - place.y, side, side});
    const auto toTexels = [](float tiles, int most) {
        return static_cast<uint16_t>(std::clamp(static_cast<int>(std::lround(tiles * PixelsPerTile)), 0, most));
    };
    picture.texels.left = toTexels(corner.x, sheet.Width());
    picture.texels.right = toTexels(corner.x + side, sheet.Width());
    picture.texels.bottom = toTexels(corner.y, sheet.Height()); // the texture starts with the lowest row
    picture.texels.top = toTexels(corner.y + side, sheet.Height());
    return picture;
}

} // namespace

KindPictures::KindPictures(Renderer& renderer, Media& media, Theme theme, std::span<const std::string> names) {
    // A scene of its own, so that animating the entities affects nothing else.
    Scene scene;
    LevelGame game(scene);
    auto& view = scene.Create("Kinds").AddComponent<LevelView>();
    view.Watch(game.Manager(), media, EntityDisplays());
    const Coordinate empty = {1, 1};
    auto level = std::make_shared<Level>("", 1);
    level->theme = theme;
    game.Manager().CreateEnvironment(std::move(level), std::make_shared<LevelDefinition>(empty, theme), {});

    const size_t rows = (names.size() + Columns - 1) / Columns;
    const Vector2 size = {Columns * Room.width, static_cast<float>(rows) * Room.height};
    view.view = {size * 0.5f, size.y / 2, size.x / size.y};
    view.pixelsPerTile = PixelsPerTile;
    const RenderTexture sheet(static_cast<int>(size.x * PixelsPerTile), static_cast<int>(size.y * PixelsPerTile));
    DrawList pictures;
    DrawList own;
    for (size_t i = 0; i < names.size(); ++i) {
        LevelEntity* entity = view.Environment().entityPool->UnpoolEntity(names[i], nullptr);
        if (!entity)
            continue; // unknown kind
        const Vector2 place = PlaceOf(i);
        EntityView& shown = ShowOutsideLevel(view, *entity);
        shown.place = place;
        shown.Animate(LongerThanAnyIdle); // called twice, because the first call only reaches the initial pose
        shown.Animate(LongerThanAnyIdle);
        own.Clear();
        own.SetMask(Rect{place.x + Room.x, place.y + Room.y, Room.width, Room.height});
        if (names[i] == "river")
            DrawLiquid(own, place, theme);
        shown.Draw(own);
        const Rect seen = BoundsOf(own);
        if (seen.width <= 0)
            continue; // invisible, like water, which is part of the level's background
        _pictures[names[i]] = CutOut(sheet, seen, place);
        pictures.Add(own, {});
    }
    renderer.SetTarget(&sheet);
    renderer.Clear({0, 0, 0, 0});
    renderer.Draw(pictures, view.view);
}

const Sprite* KindPictures::Find(std::string_view name) const {
    const auto found = _pictures.find(name);
    return found == _pictures.end() ? nullptr : &found->second;
}

} // namespace warren
