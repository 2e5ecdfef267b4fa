#include "workshop/editing/LevelHook.h"

#include "core/TransformExtensions.h"
#include "ui/Canvas.h"
#include "ui/SparedWhenLow.h"
#include "workshop/builder/BuilderStage.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

constexpr float TilesAbove = 1.25f; // distance from the element's upper edge to its tile's upper edge

// Returns how far the range from `begin` to `end` must move to lie between `from` and `to`. A range that is too long
// will start at `from`.
float WayBetween(float begin, float end, float from, float to) {
    if (begin < from)
        return from - begin;
    return end > to ? std::max(to - end, from - begin) : 0;
}

} // namespace

void LevelHook::OnCreate() {
    _canvas = GetComponent<Element>()->GetCanvas();
}

void LevelHook::Watch(BuilderStage& stage) {
    _stage = &stage;
    _viewMoved = stage.onViewMoved.Add([this] { Follow(); });
}

void LevelHook::HangAt(Vector2 place, Rect visible) {
    const Element& element = *GetComponent<Element>();
    _canvas->UpdateLayout();
    const bool isInPlace = place == _place && element.Size() == _size && visible == _visible;
    _place = place;
    _size = element.Size();
    _visible = visible;
    if (isInPlace)
        return;
    const bool isBeside = SparedWhenLow::IsLow(*_canvas);
    if (SceneObject* tail = TransformExtensions::FindRecursive(Owner(), "tail"))
        tail->SetActive(!isBeside);
    Follow();
    const Rect tile = TileAt(place);
    const Rect own = element.RectOnCanvas();
    Reveal(isBeside ? tile : Rect{own.x, own.y, own.width, tile.YMax() - own.y});
}

// Moves the view so that `rect` becomes visible, taking into account that the view may still be moving.
void LevelHook::Reveal(Rect rect) {
    BuilderCamera& camera = _stage->Camera();
    const float tile = _stage->UnitsPerTile(*_canvas);
    const Vector2 coming = (camera.Place() - camera.Aim()) * tile;
    const Vector2 way = {WayBetween(rect.x + coming.x, rect.XMax() + coming.x, _visible.x, _visible.XMax()),
                         WayBetween(rect.y + coming.y, rect.YMax() + coming.y, _visible.y, _visible.YMax())};
    if (way == Vector2())
        return;
    if (!_viewBefore)
        _viewBefore = camera.Aim();
    _viewSince = camera.Aim() - way * (1 / tile);
    camera.EaseTo(_viewSince);
}

void LevelHook::OnDisable() {
    const std::optional<Vector2> before = std::exchange(_viewBefore, std::nullopt);
    if (before && !IsDestroyed() && _stage->Camera().Aim() == _viewSince)
        _stage->Camera().EaseTo(*before);
}

Rect LevelHook::TileAt(Vector2 place) const {
    const float tile = _stage->UnitsPerTile(*_canvas);
    const Vector2 top = _stage->OnCanvas(place + Vector2{0, TilesAbove}, *_canvas);
    return {top.x - tile / 2, top.y - tile, tile, tile};
}

// Returns a position at the height of the tile, if possible. Prefers the side with less space, if the element fits
// there, so that it covers less of the level.
Vector2 LevelHook::PlaceBeside(Rect tile) const {
    const Vector2 size = GetComponent<Element>()->Size() * Owner().scale.x;
    const float gap = tile.width / 2; // space for the handles around the tile
    const float left = tile.x - gap - _visible.x;
    const float right = _visible.XMax() - tile.XMax() - gap;
    const bool isRight = right <= left ? right >= size.x : left < size.x;
    const float x = isRight ? tile.XMax() + gap + size.x / 2 : tile.x - gap - size.x / 2;
    const float middle = tile.y + tile.height / 2 + size.y / 2;
    return {x, std::max(std::min(middle, _visible.YMax()), _visible.y + size.y)};
}

void LevelHook::Follow() const {
    constexpr float Smallest = 0.8f; // smaller controls would be hard to touch
    const Vector2 size = _canvas->Root().Size();
    const bool isBeside = SparedWhenLow::IsLow(*_canvas);
    const float height = GetComponent<Element>()->Size().y;
    const float scale = isBeside ? std::clamp(_visible.height / std::max(height, 1.f), Smallest, 1.f) : 1;
    Owner().scale = {scale, scale, 1};
    const Vector2 place = isBeside ? PlaceBeside(TileAt(_place)) : _stage->OnCanvas(_place, *_canvas);
    const float shrunkAbove = height * (1 - scale) / 2;
    Owner().SetLocalPosition({place.x - size.x / 2, place.y - size.y + shrunkAbove, 0});
}

} // namespace warren
