#include "workshop/editing/LevelHook.h"

#include "ui/Canvas.h"
#include "workshop/builder/BuilderStage.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float TilesAbove = 1.25f; // from the upper edge to that of the tile which it is about

// How far what reaches from one place to another must go to lie between two others. What is too long begins there.
float WayBetween(float begin, float end, float from, float to) {
    if (begin < from)
        return from - begin;
    return end > to ? std::max(to - end, from - begin) : 0;
}

} // namespace

void LevelHook::Watch(BuilderStage& stage) {
    _stage = &stage;
    _viewMoved = stage.onViewMoved.Add([this] { Follow(); });
}

void LevelHook::HangAt(Vector2 place, Rect visible) {
    const Element& element = *GetComponent<Element>();
    const Canvas& canvas = *element.GetCanvas();
    canvas.UpdateLayout();
    const bool isInPlace = place == _place && element.Size() == _size && visible == _visible;
    _place = place;
    _size = element.Size();
    _visible = visible;
    if (isInPlace)
        return;
    Follow();
    const float tile = _stage->UnitsPerTile(canvas);
    const Rect own = element.RectOnCanvas();
    const Vector2 way = {WayBetween(own.x, own.XMax(), visible.x, visible.XMax()),
                         WayBetween(own.y, own.YMax() + TilesAbove * tile, visible.y, visible.YMax())};
    if (way != Vector2())
        _stage->Camera().EaseTo(_stage->Camera().Place() - way * (1 / tile));
}

void LevelHook::Follow() {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const Vector2 size = canvas.Root().Size();
    const Vector2 place = _stage->OnCanvas(_place, canvas);
    Owner().SetLocalPosition({place.x - size.x / 2, place.y - size.y, 0});
}

} // namespace warren
