#include "workshop/builder/KindPictures.h"

#include "engine/MainLoop.h"
#include "engine/graphics/TextureExtensions.h"
#include "level/LevelFactory.h"
#include "play/LevelGame.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/TilesetComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr int PixelsPerTile = 96;
constexpr float Side = 2;             // of the part of the world that is seen of each, in tiles
constexpr Vector2 Middle = {0, 0.3f}; // from the object's centre: most are higher than they are deep
constexpr int Columns = 10;
constexpr float LongerThanAnyIdle = 60; // seconds

Vector2 CellOf(size_t index) {
    return {(static_cast<float>(index % Columns) + 0.5f) * Side, (static_cast<float>(index / Columns) + 0.5f) * Side};
}

// Where it has no neighbours, and nobody has touched it.
void Show(LevelView& view, std::string_view name, Vector2 place) {
    EntityPool& pool = *view.Environment().entityPool;
    LevelEntity* entity = pool.UnpoolEntity(name, nullptr);
    if (!entity)
        return;
    EntityView& shown = view.Show(*entity);
    shown.place = place;
    if (auto* tileset = shown.Owner().GetComponent<TilesetComponent>())
        tileset->UpdateTileset(nullptr, pool.theme);
}

// A current is only seen in what flows.
void DrawLiquid(DrawList& list, Vector2 center, Theme theme) {
    list.AddRect({center.x - 0.5f, center.y - 0.5f, 1, 1}, {}, EnvironmentBackground::GetLiquidColor(theme));
}

// The part in which something is seen, square, around the place of the object; what is small doesn't fill it. The cell
// counts from the lower left.
Sprite CutOut(const RenderTexture& sheet, const Image& pixels, const IntRect& cell) {
    constexpr int SmallestSide = PixelsPerTile * 2 / 3;
    Image own(cell.width, cell.height);
    const int top = pixels.height - cell.y - cell.height;
    for (int y = 0; y < cell.height; ++y)
        std::copy_n(&pixels.At(cell.x, top + y), cell.width, &own.At(0, y));
    const IntRect seen = TextureExtensions::VisiblePart(own);
    const int side = std::min(std::max({seen.width, seen.height, SmallestSide}), cell.width);
    const int left = cell.x + std::clamp(seen.x + (seen.width - side) / 2, 0, cell.width - side);
    const int fromTop = top + std::clamp(seen.y + (seen.height - side) / 2, 0, cell.height - side);

    const int fromBottom = pixels.height - fromTop - side;
    const auto toTiles = [](int count) { return static_cast<float>(count) / PixelsPerTile; };
    const Vector2 object = Vector2{Side / 2, Side / 2} - Middle;
    Sprite picture = sheet.AsSprite(
        {toTiles(left - cell.x) - object.x, toTiles(fromBottom - cell.y) - object.y, toTiles(side), toTiles(side)});
    picture.texels.left = static_cast<uint16_t>(left);
    picture.texels.right = static_cast<uint16_t>(left + side);
    picture.texels.bottom = static_cast<uint16_t>(fromBottom); // the lowest row comes first
    picture.texels.top = static_cast<uint16_t>(fromBottom + side);
    return picture;
}

} // namespace

KindPictures::KindPictures(Renderer& renderer, Media& media, Theme theme, std::span<const std::string> names) {
    // In a scene of its own, so that nobody else's time passes.
    Scene scene;
    LevelGame game(scene);
    auto& view = scene.Create("Kinds").AddComponent<LevelView>();
    view.Watch(game.Manager(), media);
    const Coordinate empty = {1, 1};
    auto level = std::make_shared<Level>("", 1);
    level->theme = theme;
    game.Manager().CreateEnvironment(std::move(level), std::make_shared<LevelDefinition>(empty, theme), {});
    for (size_t i = 0; i < names.size(); ++i)
        Show(view, names[i], CellOf(i) - Middle);

    const size_t rows = (names.size() + Columns - 1) / Columns;
    const Vector2 size = {Columns * Side, static_cast<float>(rows) * Side};
    view.view = {size * 0.5f, size.y / 2, size.x / size.y};
    view.pixelsPerTile = PixelsPerTile;
    MainLoop(scene).RunFrame(MainLoop::FixedDelta);
    for (EntityView* shown : view.Views())
        shown->Animate(LongerThanAnyIdle); // so that all are seen as they begin to idle

    const auto toPixels = [](float tiles) { return static_cast<int>(std::lround(tiles * PixelsPerTile)); };
    const RenderTexture sheet(toPixels(size.x), toPixels(size.y));
    DrawList pictures;
    for (size_t i = 0; i < names.size(); ++i) {
        if (names[i] == "river")
            DrawLiquid(pictures, CellOf(i) - Middle, theme);
    }
    for (EntityView* shown : view.Views()) {
        const Vector2 corner = *shown->place + Middle - Vector2{Side / 2, Side / 2};
        pictures.SetMask(Rect{corner.x, corner.y, Side, Side});
        shown->Draw(pictures);
    }
    renderer.SetTarget(&sheet);
    renderer.Clear({0, 0, 0, 0});
    renderer.Draw(pictures, view.view);

    const Image pixels = sheet.Read();
    for (size_t i = 0; i < names.size(); ++i) {
        const Vector2 corner = CellOf(i) - Vector2{Side / 2, Side / 2};
        const IntRect cell = {toPixels(corner.x), toPixels(corner.y), toPixels(Side), toPixels(Side), {}};
        _pictures[names[i]] = CutOut(sheet, pixels, cell);
    }
}

const Sprite* KindPictures::Find(std::string_view name) const {
    const auto found = _pictures.find(name);
    return found == _pictures.end() ? nullptr : &found->second;
}

} // namespace warren
