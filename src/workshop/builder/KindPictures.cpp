#include "workshop/builder/KindPictures.h"

#include "engine/MainLoop.h"
#include "level/LevelFactory.h"
#include "play/LevelGame.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/tilesets/TilesetComponent.h"

#include <cmath>

namespace warren {

namespace {

constexpr int PixelsPerTile = 96;
constexpr float Side = 1.75f;         // of the part of the world that is seen of each, in tiles
constexpr Vector2 Middle = {0, 0.2f}; // from the object's centre: most are higher than they are deep
constexpr int Columns = 10;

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
    shown.layer = SortingLayer::BuilderEntityDrag;
    shown.place = place;
    if (auto* tileset = shown.Owner().GetComponent<TilesetComponent>())
        tileset->UpdateTileset(nullptr, pool.theme);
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
    MainLoop loop(scene);
    loop.RunFrame(MainLoop::FixedDelta); // into the first pose

    const auto toPixels = [](float tiles) { return static_cast<int>(std::lround(tiles * PixelsPerTile)); };
    const RenderTexture sheet(toPixels(size.x), toPixels(size.y));
    DrawList pictures;
    view.Draw(pictures);
    renderer.SetTarget(&sheet);
    renderer.Clear({0, 0, 0, 0});
    renderer.Draw(pictures, view.view);

    for (size_t i = 0; i < names.size(); ++i) {
        Sprite picture = sheet.AsSprite({-Side / 2, -Side / 2, Side, Side});
        const Vector2 corner = CellOf(i) - Vector2{Side / 2, Side / 2};
        picture.texels.left = static_cast<uint16_t>(toPixels(corner.x));
        picture.texels.right = static_cast<uint16_t>(toPixels(corner.x + Side));
        picture.texels.bottom = static_cast<uint16_t>(toPixels(corner.y)); // the lowest row comes first
        picture.texels.top = static_cast<uint16_t>(toPixels(corner.y + Side));
        _pictures[names[i]] = picture;
    }
}

const Sprite* KindPictures::Find(std::string_view name) const {
    const auto found = _pictures.find(name);
    return found == _pictures.end() ? nullptr : &found->second;
}

} // namespace warren
