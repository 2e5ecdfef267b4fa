/*
 * Draws a sprite, or a plain rectangle as long as no sprite has been named or set. In Draw(), a
 * border above 0 leads to a nine-slice; otherwise `_isFitted` decides between one common scale and
 * a separate scale for each axis. The name from the template is resolved on first use by
 * GetSprite(), so code that needs the sprite must call it instead of reading `_sprite`.
 */
#include "ui/Picture.h"

#include "engine/Record.h"
#include "engine/graphics/NineSlice.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <utility>

namespace warren {

const Record<Picture>& Picture::Settings() {
    static const Record<Picture> Fields = {Graphic::Settings(),
                                           {"sprite", &Picture::_spriteName},
                                           {"border", &Picture::_border},
                                           {"radius", &Picture::_radius},
                                           {"isFitted", &Picture::_isFitted}};
    return Fields;
}

const Sprite* Picture::GetSprite() const {
    if (!_spriteName.empty()) {
        // Taking the name out limits this to one lookup. If the result is null, `_isShape` still
        // becomes false, so nothing is drawn instead of a rectangle.
        _sprite = FindSprite(*this, std::exchange(_spriteName, {}));
        _isShape = false;
    }
    return _sprite;
}

void Picture::SetSprite(const Sprite* sprite) {
    // GetSprite() also uses up a name that is still waiting, which would otherwise replace the new
    // sprite later. The check of `_isShape` lets null through on a plain shape, so that the shape
    // disappears.
    if (sprite == GetSprite() && !_isShape)
        return;
    _sprite = sprite;
    _isShape = false;
    Invalidate();
}

void Picture::SetSprite(std::string_view folderAndName) {
    SetSprite(FindSprite(*this, folderAndName));
}

float Picture::WishWidth() {
    const Sprite* sprite = GetSprite();
    return sprite && _border <= 0 ? sprite->bounds.width * UnitsPerTile : 0;
}

float Picture::WishHeight(float width) {
    const Sprite* sprite = GetSprite();
    if (!sprite || _border > 0)
        return 0;
    const float height = sprite->bounds.height * UnitsPerTile;
    // A sprite of 2 x 1 tiles wishes for 128 x 64. At a width of 64 its height shrinks to 32; at a
    // width of 256 it stays 64.
    return _isFitted ? std::min(height, height * width / WishWidth()) : height;
}

void Picture::Draw(const Painter& painter) {
    const Color color = GetColor() * painter.tint;
    const Sprite* sprite = GetSprite();
    if (!sprite) {
        if (_isShape)
            DrawShape(painter);
        return;
    }
    if (_border > 0) {
        Sprite scaled = *sprite; // a copy whose size is in canvas units, like `_border`
        scaled.bounds.width *= UnitsPerTile;
        AddNineSlice(painter.list, scaled, _border, {0, 0, painter.size.x, painter.size.y}, painter.place,
                     painter.order, color);
        return;
    }
    // DrawFitted() applies the tint itself, so it gets the colour without it. Passing `color`
    // would tint the sprite twice.
    if (_isFitted)
        DrawFitted(*sprite, painter, GetColor());
    else
        DrawScaled(*sprite, painter, {painter.size.x / sprite->bounds.width, painter.size.y / sprite->bounds.height},
                   color);
}

void Picture::DrawFitted(const Sprite& sprite, const Painter& painter, Color color) {
    // The smaller ratio wins: a 2 x 1 sprite in an area of 100 x 80 has the ratios 50 and 80, and
    // is drawn as 100 x 50.
    const float scale = std::min(painter.size.x / sprite.bounds.width, painter.size.y / sprite.bounds.height);
    DrawScaled(sprite, painter, {scale, scale}, color * painter.tint);
}

void Picture::DrawScaled(const Sprite& sprite, const Painter& painter, Vector2 scale, Color color) {
    const Rect& bounds = sprite.bounds;
    const Vector2 middle = {bounds.x + bounds.width / 2, bounds.y + bounds.height / 2};
    // Puts the middle of the bounds on the middle of the element, wherever the sprite's origin is.
    // With x = 0, width 2 and scale 50, the shift is -50.
    const Transform2D place = painter.Middle() * Transform2D::Of({-middle.x * scale.x, -middle.y * scale.y}, 0, scale);
    painter.list.Add(sprite, place, painter.order, color);
}

// Draws round corners with a sprite, because a sprite has smooth edges.
void Picture::DrawShape(const Painter& painter) const {
    const Color color = GetColor() * painter.tint;
    const Rect area = {0, 0, painter.size.x, painter.size.y};
    // Opposite corners must not overlap: in an area of 100 x 10, a radius of 8 becomes 5.
    const float radius = std::min({_radius, area.width / 2, area.height / 2});
    const Sprite* disc = radius > 0 ? FindSprite(*this, "ui/frames/pill") : nullptr;
    if (!disc) {
        const Vector2 corners[] = {painter.place({0, 0}), painter.place({area.width, 0}),
                                   painter.place({area.width, area.height}), painter.place({0, area.height})};
        painter.list.AddShape(corners, painter.order, color);
        return;
    }
    Sprite scaled = *disc;
    // At a width of two radii, a border of one radius covers exactly half of the sprite on each
    // side.
    scaled.bounds.width = 2 * radius;
    AddNineSlice(painter.list, scaled, radius, area, painter.place, painter.order, color);
}

} // namespace warren
