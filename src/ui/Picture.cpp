#include "ui/Picture.h"

#include "engine/Record.h"
#include "engine/graphics/NineSlice.h"
#include "ui/Canvas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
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
        _sprite = FindSprite(*this, std::exchange(_spriteName, {}));
        _isShape = false;
    }
    return _sprite;
}

void Picture::SetSprite(const Sprite* sprite) {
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
        Sprite scaled = *sprite; // in canvas units, as the border is
        scaled.bounds.width *= UnitsPerTile;
        AddNineSlice(painter.list, scaled, _border, {0, 0, painter.size.x, painter.size.y}, painter.place,
                     painter.order, color);
        return;
    }
    if (_isFitted)
        DrawFitted(*sprite, painter, GetColor());
    else
        DrawScaled(*sprite, painter, {painter.size.x / sprite->bounds.width, painter.size.y / sprite->bounds.height},
                   color);
}

void Picture::DrawFitted(const Sprite& sprite, const Painter& painter, Color color) {
    const float scale = std::min(painter.size.x / sprite.bounds.width, painter.size.y / sprite.bounds.height);
    DrawScaled(sprite, painter, {scale, scale}, color * painter.tint);
}

void Picture::DrawScaled(const Sprite& sprite, const Painter& painter, Vector2 scale, Color color) {
    const Rect& bounds = sprite.bounds;
    const Vector2 middle = {bounds.x + bounds.width / 2, bounds.y + bounds.height / 2};
    const Transform2D place = painter.Middle() * Transform2D::Of({-middle.x * scale.x, -middle.y * scale.y}, 0, scale);
    painter.list.Add(sprite, place, painter.order, color);
}

// Two halves, since a shape has few corners when it is cut by a mask.
void Picture::DrawShape(const Painter& painter) const {
    constexpr size_t PerCorner = 5;
    const float radius = std::min({_radius, painter.size.x / 2, painter.size.y / 2});
    const Color color = GetColor() * painter.tint;
    const auto corner = [&](Vector2 middle, float from, size_t step) {
        const float angle = (from + 0.5f * static_cast<float>(step) / (PerCorner - 1)) * std::numbers::pi_v<float>;
        return painter.place(middle + Vector2{std::cos(angle), std::sin(angle)} * radius);
    };
    const float half = painter.size.y / 2;
    std::array<Vector2, 2 * PerCorner + 2> upper;
    std::array<Vector2, 2 * PerCorner + 2> lower;
    for (size_t i = 0; i < PerCorner; ++i) {
        upper[i] = corner({painter.size.x - radius, painter.size.y - radius}, 0, i);
        upper[PerCorner + i] = corner({radius, painter.size.y - radius}, 0.5f, i);
        lower[i] = corner({radius, radius}, 1, i);
        lower[PerCorner + i] = corner({painter.size.x - radius, radius}, 1.5f, i);
    }
    upper[2 * PerCorner] = lower[2 * PerCorner + 1] = painter.place({0, half});
    upper[2 * PerCorner + 1] = lower[2 * PerCorner] = painter.place({painter.size.x, half});
    painter.list.AddShape(upper, painter.order, color);
    painter.list.AddShape(lower, painter.order, color);
}

} // namespace warren
