#include "ui/Picture.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "engine/graphics/NineSlice.h"
#include "engine/graphics/SpriteCache.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace warren {

const Record<Picture>& Picture::Settings() {
    static const Record<Picture> Fields = {Component::Settings(),           {"sprite", &Picture::_spriteName},
                                           {"color", &Picture::_colorName}, {"border", &Picture::_border},
                                           {"radius", &Picture::_radius},   {"isFitted", &Picture::_isFitted}};
    return Fields;
}

// Whoever holds it may have given it a picture or a colour already.
void Picture::OnCreate() {
    _isShape = _spriteName.empty();
    if (!_spriteName.empty() && !_sprite)
        SetSprite(_spriteName);
    if (!_colorName.empty() && _color == White)
        _color = Owner().GetComponent<Element>()->GetCanvas()->Media().palette.Get(_colorName);
}

void Picture::SetSprite(const Sprite* sprite) {
    if (sprite == _sprite)
        return;
    _sprite = sprite;
    Invalidate();
}

void Picture::SetSprite(std::string_view folderAndName) {
    const size_t slash = std::min(folderAndName.rfind('/'), folderAndName.size());
    const SpriteCache& sprites = GetComponent<Element>()->GetCanvas()->Media().sprites;
    const Sprite* sprite =
        sprites.Find(folderAndName.substr(0, slash), folderAndName.substr(std::min(slash + 1, folderAndName.size())));
    if (!sprite)
        LogError(*this, "there is no picture named " + std::string(folderAndName));
    SetSprite(sprite);
}

float Picture::WishWidth() {
    return _sprite && _border <= 0 ? _sprite->bounds.width * UnitsPerTile : 0;
}

float Picture::WishHeight(float width) {
    if (!_sprite || _border > 0)
        return 0;
    const float height = _sprite->bounds.height * UnitsPerTile;
    return _isFitted ? std::min(height, height * width / WishWidth()) : height;
}

void Picture::Draw(const Painter& painter) {
    const Color color = _color * painter.tint;
    if (!_sprite) {
        if (_isShape)
            DrawShape(painter);
        return;
    }
    if (_border > 0) {
        Sprite scaled = *_sprite; // in canvas units, as the border is
        scaled.bounds.width *= UnitsPerTile;
        AddNineSlice(painter.list, scaled, _border, {0, 0, painter.size.x, painter.size.y}, painter.place,
                     painter.order, color);
        return;
    }
    const Rect& bounds = _sprite->bounds;
    Vector2 scale = {painter.size.x / bounds.width, painter.size.y / bounds.height};
    if (_isFitted)
        scale.x = scale.y = std::min(scale.x, scale.y);
    const Vector2 middle = {bounds.x + bounds.width / 2, bounds.y + bounds.height / 2};
    const Transform2D place = painter.Middle() * Transform2D::Of({-middle.x * scale.x, -middle.y * scale.y}, 0, scale);
    painter.list.Add(*_sprite, place, painter.order, color);
}

// Two halves, since a shape has few corners when it is cut by a mask.
void Picture::DrawShape(const Painter& painter) const {
    constexpr size_t PerCorner = 5;
    const float radius = std::min({_radius, painter.size.x / 2, painter.size.y / 2});
    const Color color = _color * painter.tint;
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
