/*
 * Show() picks the first held object that is over the interface and stores its sprite, canvas
 * position and scale. Draw() uses just these stored values, so Show() has to run again whenever
 * the object or the view of the stage changes.
 */
#include "workshop/builder/HeldPicture.h"

#include "engine/Scene.h"
#include "engine/graphics/DrawList.h"
#include "ui/Canvas.h"
#include "ui/keys/MouseListener.h"
#include "workshop/builder/BuilderStage.h"
#include "workshop/builder/KindPictures.h"

#include <algorithm>

namespace warren {

void HeldPicture::OnCreate() {
    _mouse = GetScene().Find<MouseListener>();
}

void HeldPicture::OnDestroy() {
    if (_mouse)
        _mouse->SetMouseCursorReplaced(false);
}

void HeldPicture::Show(std::span<const BuilderMarks::Held> held, const BuilderStage& stage,
                       const KindPictures& pictures) {
    const bool isInLevel = std::ranges::any_of(held, [](const auto& each) { return !each.isOverInterface; });
    _mouse->SetMouseCursorReplaced(isInLevel);
    // Comes before the search, so that no earlier sprite stays when nothing is over the interface.
    Clear();
    const auto shown = std::ranges::find_if(held, &BuilderMarks::Held::isOverInterface);
    if (shown == held.end())
        return;
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    _sprite = pictures.Find(shown->object->name);
    _place = stage.OnCanvas(shown->center, canvas);
    _unitsPerTile = stage.UnitsPerTile(canvas);
}

void HeldPicture::Draw(const Painter& painter) {
    if (!_sprite)
        return;
    // The sprites are measured in tiles, so this scale turns them into canvas units.
    const Transform2D place = Transform2D::Of(_place, 0, {_unitsPerTile, _unitsPerTile});
    painter.list.Add(*_sprite, painter.place * place, painter.order, painter.tint);
}

} // namespace warren
