#include "workshop/builder/HeldPicture.h"

#include "engine/graphics/DrawList.h"

namespace warren {

void HeldPicture::Show(const Sprite* sprite, Vector2 place, float unitsPerTile) {
    _sprite = sprite;
    _place = place;
    _unitsPerTile = unitsPerTile;
}

void HeldPicture::Draw(const Painter& painter) {
    if (!_sprite)
        return;
    const Transform2D place = Transform2D::Of(_place, 0, {_unitsPerTile, _unitsPerTile});
    painter.list.Add(*_sprite, painter.place * place, painter.order, painter.tint);
}

} // namespace warren
