/*
 * Draws a wall from the sprites that match its open sides, with extra pieces for its inner corners
 * and a shadow. TilesetComponent supplies the sides and corners, ShowTileset turns them into
 * sprites and drawing orders, and Draw places these each frame. When the wall starts or stops
 * burning, it only marks its tile in the TilesetSystem, which later updates it together with its
 * neighbours.
 */
#include "presentation/tilesets/WallTilesetComponent.h"

#include "engine/Record.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/tilesets/TileJoints.h"
#include "presentation/tilesets/TilesetSystem.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"

#include <limits>

namespace warren {

namespace {

// The drawing order of shadows: above everything flat, and below everything that stands on the ground.
constexpr DrawOrder OnGround = OrderIn(SortingLayer::Middle, std::numeric_limits<int32_t>::min());

// Added to the order of the view, where a lower order is drawn further back. If the view has order
// 100, the wall is drawn at 90 and a northern corner at 91, just in front of the wall that it
// completes.
constexpr int32_t BehindItsRow = -10;

} // namespace

std::string TileAssetName(std::string_view entityName, bool isThemable, Theme theme) {
    std::string name(entityName);
    if (isThemable)
        name.append("_").append(ThemeExtensions::ToAssetName(theme));
    return name;
}

const Record<WallTilesetComponent>& WallTilesetComponent::Settings() {
    static const Record<WallTilesetComponent> Fields = {
        Component::Settings(),
        {"isThemable", &WallTilesetComponent::isThemable},
    };
    return Fields;
}

void WallTilesetComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void WallTilesetComponent::OnShow() {
    TilesetComponent::OnShow();
    if (BurnableComponent* burnable = Entity().burnableComponent) {
        // The neighbours must change too, since they don't join a burning wall, so the tile is
        // queued instead of being updated here alone.
        _onBurnChanged = burnable->onIsAffectedChanged.Add([this](bool, LevelEntity&) {
            if (auto* system = view->level->GetComponent<TilesetSystem>())
                system->QueueTilesetCoordinatesToUpdate(Entity().tileObject->startCoordinate);
        });
    }
}

void WallTilesetComponent::OnHide() {
    TilesetComponent::OnHide();
    _onBurnChanged.End();
    _pieces.clear();
    _shadow = nullptr;
}

TileJoints WallTilesetComponent::FindJoints(const IEntityTracker* tracker) const {
    return TileJointRules::OfWall(*Entity().tileObject, tracker);
}

void WallTilesetComponent::ShowTileset(Theme theme) {
    const std::string name = TileAssetName(Entity().entityName, isThemable, theme);
    const SpriteAtlas* atlas = view->level->GetMedia().Sprites().GetSpriteAtlas("SpriteAtlases/Entities/" + name);
    _shadow = SpriteCache::GetSpriteFromAtlas(atlas, name + "_shadow_" + directionsString);
    // Replaces the whole list, so that no corners of an earlier update remain. With the open sides
    // "es", a wall named wall_metal_snow uses the sprite wall_metal_snow_es and the shadow
    // wall_metal_snow_shadow_es.
    _pieces = {{SpriteCache::GetSpriteFromAtlas(atlas, name + "_" + directionsString), BehindItsRow}};
    for (const Direction8 corner : cornerDirections) {
        const std::string letters(DirectionExtensions::ToChars(corner));
        // A southern corner piece overlaps the wall on the tile to the south, so it is drawn in front of that wall.
        const bool isSouthern = corner == Direction8::SouthWest || corner == Direction8::SouthEast;
        _pieces.push_back({SpriteCache::GetSpriteFromAtlas(atlas, name + "_corner_" + letters),
                           BehindItsRow + 1 + (isSouthern ? SortingOrderSeparation : 0)});
    }
}

void WallTilesetComponent::Draw(DrawList& list) {
    // The pieces follow the bone, while the shadow stays at the centre of the view. Without a
    // figure, the pieces are placed there too.
    const Transform2D place = _figure ? _figure->GetBonePlace("body") : Transform2D{.position = view->Center()};
    if (_shadow)
        list.Add(*_shadow, {.position = view->Center()}, OnGround, view->color);
    const DrawOrder order = view->Order();
    for (const Piece& piece : _pieces) {
        if (piece.sprite)
            list.Add(*piece.sprite, place, {order.layer, order.order + piece.order}, view->color);
    }
}

} // namespace warren
