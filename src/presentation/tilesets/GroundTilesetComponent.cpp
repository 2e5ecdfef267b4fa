/*
 * Chooses the animations and the depth sprite for a tile of land from its open sides and inner
 * corners, then divides the layers between two ways of drawing. ShowTileset() needs
 * directionsString and cornerDirections to be up to date, and sets everything that the other
 * methods use. Animate() takes the time from the level's clock and gives it to all animators.
 * IsStillLayer() assigns each layer to either Draw() or DrawStill(), so no layer is drawn by both.
 */
#include "presentation/tilesets/GroundTilesetComponent.h"

#include "core/FloatExtensions.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/tilesets/TileJoints.h"
#include "presentation/tilesets/TilesetSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <array>

namespace warren {

TileJoints GroundTilesetComponent::FindJoints(const IEntityTracker* tracker) const {
    return TileJointRules::OfGround(*Entity().tileObject, tracker);
}

void GroundTilesetComponent::ShowTileset(Theme theme) {
    SpriteAnimationCache& cache = view->level->GetMedia().SpriteAnimations();
    const std::string_view skin = ThemeExtensions::ToAssetName(theme);
    _isStill = !PositionalMovementComponentExtensions::HasPositionalMovement(&Entity());
    const std::string_view kind = _isStill ? "" : "_moving";
    const std::string name = Entity().entityName + std::string(kind);
    // The animator is replaced only for a new name or skin. If just the neighbours change, the
    // existing one switches to another animation below.
    if (_animator.entityName != name || _animator.skin != skin) {
        _animator = SpriteAnimator(cache, name);
        _animator.skin = skin;
        // The duration of this one animation serves for every combination of sides, so that the
        // time of all of them wraps at the same moment.
        const auto foam = _animator.GetAnimation("s_idle");
        _foamDuration = foam ? foam->duration : 0;
    }

    _animator.SetAnimation(directionsString + "_idle", true, UniversalFoamTime());
    // More than two layers means that Depth (0), Foam (1) and GroundShadow (2) can all be indexed.
    if (_animator.layers.size() > GroundShadow) {
        const bool isOpenToSouth = directionsString.find('s') != std::string::npos;
        _animator.layers[Depth].isActive = isOpenToSouth;
        _animator.layers[GroundShadow].isActive = isOpenToSouth;
        // Compares the whole string: foam is hidden if no side or only the north is open, but
        // shown for "ne".
        _animator.layers[Foam].isActive = directionsString != "c" && directionsString != "n";
    }
    _corners.Show(cache, Entity().entityName + "_corners" + std::string(kind), skin, cornerDirections,
                  UniversalFoamTime());
    UpdateDepthSprite(skin);
}

// Chooses the sprite that shows how the land continues below the surface of the liquid.
void GroundTilesetComponent::UpdateDepthSprite(std::string_view skin) {
    const auto isOpen = [this](char side) { return directionsString.find(side) != std::string::npos; };
    const auto hasCorner = [this](Direction8 corner) {
        return std::ranges::find(cornerDirections, corner) != cornerDirections.end();
    };
    // Cleared before the early return, so that land which has become moving neither draws nor
    // reports the depth sprite of its still state.
    _depthSpriteName.clear();
    _depthSortOrder.reset();
    _depthSprite = nullptr;
    if (!_isStill)
        return;
    if (isOpen('s')) {
        // The open south itself isn't part of the name: "s" gives "c", "es" gives "e" and "esw"
        // gives "ew".
        _depthSpriteName = isOpen('e') ? "e" : "";
        _depthSpriteName += isOpen('w') ? "w" : "";
        if (_depthSpriteName.empty())
            _depthSpriteName = "c";
    } else if (hasCorner(Direction8::SouthWest) || hasCorner(Direction8::SouthEast)) {
        // Here the south side is joined, but a gap remains diagonally. With both southern corners
        // the name becomes "corner_sw_es".
        _depthSpriteName = "corner";
        _depthSpriteName += hasCorner(Direction8::SouthWest) ? "_sw" : "";
        _depthSpriteName += hasCorner(Direction8::SouthEast) ? "_es" : "";
        // Draw() adds this to the order of the row, which puts a corner one step above the other
        // depth sprites of the same row.
        _depthSortOrder = 1;
    }
    _depthSprite = view->level->GetMedia().Sprites().Find("SpriteAtlases/Environment/depth_" + std::string(skin),
                                                          _depthSpriteName);
}

TilesetInfo GroundTilesetComponent::GetTilesetInfo() const {
    TilesetInfo info = TilesetComponent::GetTilesetInfo();
    info.depthSpriteName = _depthSpriteName;
    info.depthSortOrder = _depthSortOrder;
    return info;
}

void GroundTilesetComponent::OnHide() {
    TilesetComponent::OnHide();
    _corners.animators.clear();
    _depthSpriteName.clear();
    _depthSortOrder.reset();
}

// The time of the foam animation. It is the same for all land, so that foam moves in step everywhere.
float GroundTilesetComponent::UniversalFoamTime() const {
    // With a duration of 2 seconds, a level time of 5.127 wraps to 1.127 and is rounded to 1.13.
    return FloatExtensions::Round(Wrapped(view->level->Time(), _foamDuration), 2);
}

void GroundTilesetComponent::Animate(float) {
    // The still layers are drawn once and reused, so a new colour would stay invisible without a
    // redraw. Remembering the colour limits this to one request per change.
    if (_isStill && _stillColor != view->color) {
        _stillColor = view->color;
        if (auto* tilesets = view->level->GetComponent<TilesetSystem>())
            tilesets->RedrawStillGround();
    }
    const float time = UniversalFoamTime();
    _animator.SetAnimationTime(time);
    for (SpriteAnimator& animator : _corners.animators)
        animator.SetAnimationTime(time);
}

// Whether the TilesetSystem draws this layer, because the land doesn't move.
bool GroundTilesetComponent::IsStillLayer(const SpriteAnimator::Layer& layer) const {
    // Decided for each layer, so one tile can be split between Draw() and DrawStill(). Moving land
    // fails the first condition, which leaves all its layers to Draw().
    return _isStill && Entity().IsInEnvironment() && layer.isStill &&
           layer.sortingLayerID == static_cast<int32_t>(SortingLayer::Terrain);
}

void GroundTilesetComponent::DrawLayers(DrawList& list, bool isStill) const {
    const auto draw = [&](const SpriteAnimator& animator, StaticSortingOrder order, Color color) {
        for (size_t i = 0; i < animator.layers.size(); ++i) {
            if (IsStillLayer(animator.layers[i]) == isStill)
                animator.DrawLayer(i, list, view->Center(), order, color);
        }
    };
    draw(_animator, StaticSortingOrder::Ground, view->color);
    // Relies on animators[i] belonging to cornerDirections[i], as ShowTileset() has set them up.
    for (size_t i = 0; i < _corners.animators.size(); ++i) {
        const auto drawCorner = [&](Color color) {
            draw(_corners.animators[i], StaticSortingOrder::GroundOuterCorner, color);
        };
        // Only the still pieces are split by tile. The others take the colour of this view as a
        // whole.
        if (isStill)
            DrawInLightOfEach(list, cornerDirections[i], drawCorner);
        else
            drawCorner(view->color);
    }
}

// A corner piece covers parts of the neighbouring tiles. If the builder highlights only some of them, draws the piece
// once for each tile in that tile's colour.
void GroundTilesetComponent::DrawInLightOfEach(DrawList& list, Direction8 corner,
                                               const std::function<void(Color)>& draw) const {
    const Vector2 center = view->Center();
    const Vector2 way = DirectionExtensions::ToVector2(corner);
    // Takes just the signs, to get steps of whole tiles. For the north-west, `out` is (-1, 1), and
    // the four tiles that meet at the corner are this one and those at (0, 1), (-1, 0) and (-1,
    // 1).
    const Vector2 out = {way.x < 0 ? -1.f : 1.f, way.y < 0 ? -1.f : 1.f};
    const std::array tiles = {Vector2{}, Vector2{0, out.y}, Vector2{out.x, 0}, out};
    std::array<Color, 4> colors;
    for (size_t i = 0; i < tiles.size(); ++i) {
        const LevelEntity* ground = view->level->Environment().GroundEntityAtPosition(center + tiles[i]);
        const EntityView* shown = ground ? view->level->FindView(*ground) : nullptr;
        // A tile without ground or without a view counts as having this view's colour, so it never
        // causes a split by itself.
        colors[i] = shown ? shown->color : view->color;
    }
    // With four equal colours, one draw without a mask is enough.
    if (std::ranges::count(colors, view->color) == std::ssize(colors))
        return draw(view->color);
    for (size_t i = 0; i < tiles.size(); ++i) {
        // Moves from the centre of the tile to its lower left corner. For a centre of (3, 5) and
        // the tile at (-1, 1), the mask runs from (1.5, 5.5) to (2.5, 6.5).
        const Vector2 tile = center + tiles[i] - Vector2{0.5f, 0.5f};
        list.SetMask(Rect{tile.x, tile.y, 1, 1});
        draw(colors[i]);
    }
    // Otherwise whatever is added to the list next would be clipped to the last tile.
    list.SetMask({});
}

void GroundTilesetComponent::Draw(DrawList& list) {
    if (_depthSprite) {
        const Vector2 center = view->Center();
        list.Add(*_depthSprite, {.position = center},
                 OrderIn(SortingLayer::Depth, SortingOrderForY(center.y) + _depthSortOrder.value_or(0)), view->color);
    }
    DrawLayers(list, false);
}

} // namespace warren
