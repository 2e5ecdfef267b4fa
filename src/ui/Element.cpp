/*
 * Lays out a tree of elements in two passes. Wishes travel upwards: an element asks its layout,
 * children and graphics how much space they want, and caches the answer. Rectangles travel
 * downwards: PutInto() fits an element into the room it is given, SetRect() stores the result, and
 * Arrange() hands room to the children. Invalidate() drops the cached wishes and marks the path to
 * the root for a new pass. A rectangle is relative to the parent's corner, so positions on the
 * canvas come from chaining transforms.
 */
#include "ui/Element.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Graphic.h"
#include "ui/Layout.h"

#include <algorithm>

namespace warren {

template<> Record<Insets> Describe() {
    return {{"left", &Insets::left},     {"right", &Insets::right}, {"top", &Insets::top},
            {"bottom", &Insets::bottom}, {"x", &Insets::x},         {"y", &Insets::y}};
}

template<> Record<Place> Describe() {
    return {{"x", &Place::x},
            {"y", &Place::y},
            {"width", &Place::width},
            {"height", &Place::height},
            {"minWidth", &Place::minWidth},
            {"maxWidth", &Place::maxWidth},
            {"minHeight", &Place::minHeight},
            {"grow", &Place::grow},
            {"margin", &Place::margin},
            {"padding", &Place::padding},
            {"anchorMin", &Place::anchorMin},
            {"anchorMax", &Place::anchorMax},
            {"isFree", &Place::isFree}};
}

const Record<Element>& Element::Settings() {
    static const Record<Element> Fields = {
        Component::Settings(),
        {"pivot", &Element::pivot},
        {"clips", &Element::clips},
        {"isTouchable", &Element::isTouchable},
        {&Element::_place, RecordOf<Place>()},
    };
    return Fields;
}

// Both anchors coincide, so the room made from them has no width. An element placed that way needs
// a fixed or minimum width, or it ends up 0 wide. (1, 0.5) puts its right edge at the parent's
// right edge, centred vertically.
void Element::SetAnchorPoint(float x, float y) {
    Place& place = EditPlace();
    place.anchorMin = place.anchorMax = pivot = {x, y};
    place.x = x <= 0 ? AlignX::Left : x >= 1 ? AlignX::Right : AlignX::Center;
    place.y = y <= 0 ? AlignY::Bottom : y >= 1 ? AlignY::Top : AlignY::Center;
}

Element& Element::FillParent() {
    Place& place = EditPlace();
    place.x = AlignX::Fill;
    place.y = AlignY::Fill;
    // Zero means that no size is fixed; a fixed size would win over Fill.
    place.width = place.height = 0;
    place.margin = {};
    return *this;
}

Element* Element::Parent() const {
    const SceneObject* parent = Owner().Parent();
    return parent ? parent->GetComponent<Element>() : nullptr;
}

Canvas* Element::GetCanvas() const {
    if (!_canvas) {
        const Element* parent = Parent();
        // The topmost element must carry the canvas itself. A null result is looked up again next
        // time.
        _canvas = parent ? parent->GetCanvas() : GetComponent<Canvas>();
    }
    return _canvas;
}

// Marks this element and its ancestors as dirty. Stops at an element that is already dirty, because its ancestors are,
// too.
void Element::Invalidate() {
    for (Element* element = this; element; element = element->Parent()) {
        // Done before the check of the flag, because measuring can refill the wishes of an element
        // that is still dirty.
        element->_wishWidth = element->_wishHeight = -1;
        if (std::exchange(element->_isDirty, true))
            return;
    }
}

// Marks this element and its ancestors as dirty. Clears the flag first, because Invalidate() stops at a dirty element,
// and this element may have become dirty while it was inactive.
void Element::OnEnable() {
    _isDirty = false;
    Invalidate();
}

// Its parent has to share out the space anew.
void Element::OnDisable() {
    if (Element* parent = Parent())
        parent->Invalidate();
}

Transform2D Element::ToParent() const {
    const SceneObject& object = Owner();
    const Vector3 moved = object.LocalPosition();
    // The object's local position is added to the laid out one, so moving an object needs no new
    // layout.
    const Vector2 corner = {_rect.x + moved.x, _rect.y + moved.y};
    if (object.rotation == 0 && object.scale == Vector3{1, 1, 1})
        return Transform2D{.position = corner};
    const Vector2 middle = {_rect.width * pivot.x, _rect.height * pivot.y};
    const Transform2D turned = Transform2D::Of(corner + middle, object.rotation, {object.scale.x, object.scale.y});
    // The right-hand transform applies first: it brings the pivot to the origin, so that rotation
    // and scale leave the pivot in place. At 100 by 20 with a central pivot, the point (50, 10)
    // stays where it was at any angle.
    return turned * Transform2D{.position = middle * -1};
}

Transform2D Element::ToCanvas() const {
    const Element* parent = Parent();
    // The topmost element defines the canvas's coordinates, so its own transform is left out.
    return parent ? parent->ToCanvas() * ToParent() : Transform2D{};
}

Rect Element::RectOnCanvas() const {
    return BoxAround(ToCanvas(), Size());
}

Vector2 Element::MiddleOnCanvas() const {
    const Rect rect = RectOnCanvas();
    return {rect.x + rect.width / 2, rect.y + rect.height / 2};
}

float Element::LimitWidth(float width) const {
    // The maximum is applied last and wins over a larger minimum: 200 and 150 give 150. A maximum
    // of 0 means none.
    width = std::max(width, _place.minWidth);
    return _place.maxWidth > 0 ? std::min(width, _place.maxWidth) : width;
}

// The result includes the margins, so callers that want the bare width subtract them. A negative
// cache means that it must be measured.
float Element::WishWidth() const {
    if (_wishWidth < 0)
        _wishWidth = LimitWidth(_place.width > 0 ? _place.width : ContentWidth()) + _place.margin.Width();
    return _wishWidth;
}

float Element::WishHeight(float width) const {
    // Height can depend on width, so the cached value holds only for the width it was measured
    // with. That width includes the margins.
    if (_wishHeight < 0 || width != _heightIsForWidth) {
        _heightIsForWidth = width;
        const float height = _place.height > 0 ? _place.height : ContentHeight(WidthIn(width));
        _wishHeight = std::max(height, _place.minHeight) + _place.margin.Height();
    }
    return _wishHeight;
}

// Takes the widest content, not the sum, unless a layout decides. Padding surrounds the children
// but not the element's own graphics: a child of 80 with 20 of padding and a graphic of 90 give
// 100. Free children claim no space.
float Element::ContentWidth() const {
    float width = 0;
    if (const Layout* layout = GetComponent<Layout>()) {
        width = layout->WishWidth(*this);
    } else {
        ForEachChild([&](const Element& child) {
            if (!child._place.isFree)
                width = std::max(width, child.WishWidth());
        });
    }
    width += _place.padding.Width();
    for (const auto& component : Owner().Components()) {
        if (Graphic* graphic = ComponentCast<Graphic>(*component))
            width = std::max(width, graphic->WishWidth());
    }
    return width;
}

float Element::ContentHeight(float width) const {
    // Children are measured within the padding, graphics at the full width.
    const float inside = width - _place.padding.Width();
    float height = 0;
    if (const Layout* layout = GetComponent<Layout>()) {
        height = layout->WishHeight(*this, inside);
    } else {
        ForEachChild([&](const Element& child) {
            if (!child._place.isFree)
                height = std::max(height, child.WishHeight(inside));
        });
    }
    height += _place.padding.Height();
    for (const auto& component : Owner().Components()) {
        if (Graphic* graphic = ComponentCast<Graphic>(*component))
            height = std::max(height, graphic->WishHeight(width));
    }
    return height;
}

// The element's width without its margins, if its area is `room` wide.
float Element::WidthIn(float room) const {
    const float most = room - _place.margin.Width();
    if (_place.width > 0)
        return LimitWidth(_place.width);
    // Without Fill, the element is as wide as its content but no wider than the room. With a room
    // of 200 and margins of 20, content of 300 gets 180 and content of 120 keeps 120. A fixed
    // width, handled above, may exceed the room.
    const float width = _place.x == AlignX::Fill ? most : std::min(most, WishWidth() - _place.margin.Width());
    return std::max(0.f, LimitWidth(width));
}

void Element::PutInto(Rect room) {
    const Rect inner = _place.margin.Inside(room);
    Rect rect;
    rect.width = WidthIn(room.width);
    if (_place.height > 0)
        rect.height = _place.height;
    else if (_place.y == AlignY::Fill)
        rect.height = std::max(0.f, inner.height);
    else
        rect.height = WishHeight(room.width) - _place.margin.Height();
    rect.height = std::max(rect.height, _place.minHeight);

    // An element that should fill the area but has a smaller maximum size is centred.
    const float shareX = _place.x == AlignX::Left ? 0 : _place.x == AlignX::Right ? 1 : 0.5f;
    const float shareY = _place.y == AlignY::Bottom ? 0 : _place.y == AlignY::Top ? 1 : 0.5f;
    // The share is the part of the spare space that goes before the element: with 200 available
    // and 120 used, it starts at 0, 40 or 80.
    rect.x = inner.x + (inner.width - rect.width) * shareX;
    rect.y = inner.y + (inner.height - rect.height) * shareY;
    SetRect(rect);
}

// Needs no new layout if the element only moves, because its children are placed relative to it.
void Element::SetRect(Rect rect) {
    const bool isResized = rect.width != _rect.width || rect.height != _rect.height;
    _rect = rect;
    // The flag must be cleared on the left of the `||`. Behind `isResized` it would be skipped
    // after a resize, and the element would stay dirty and stop later calls of Invalidate().
    if (std::exchange(_isDirty, false) || isResized)
        Arrange();
}

void Element::Arrange() {
    const Rect inner = _place.padding.Inside({0, 0, _rect.width, _rect.height});
    Layout* layout = GetComponent<Layout>();
    if (layout)
        layout->Arrange(*this, inner);
    ForEachChild([&](Element& child) {
        const Place& place = child._place;
        if (layout && !place.isFree)
            return;
        const Rect room = place.isFree ? Rect{0, 0, _rect.width, _rect.height} : inner;
        child.PutInto({room.x + room.width * place.anchorMin.x, room.y + room.height * place.anchorMin.y,
                       room.width * (place.anchorMax.x - place.anchorMin.x),
                       room.height * (place.anchorMax.y - place.anchorMin.y)});
    });
}

// Finds the local point that `place` maps to `point`, by solving two linear equations. With axes
// (2, 0) and (0, 2) and position (10, 10), the point (30, 20) gives (10, 5). A transform flattened
// by a scale of 0 has no inverse and yields the origin.
Vector2 Inverse(const Transform2D& place, Vector2 point) {
    const auto [right, up, position] = place;
    const float area = right.x * up.y - right.y * up.x;
    const Vector2 from = point - position;
    if (area == 0)
        return {};
    return {(from.x * up.y - from.y * up.x) / area, (from.y * right.x - from.x * right.y) / area};
}

Rect BoxAround(const Transform2D& place, Vector2 size) {
    // Rotation can make any corner the outermost, so all four are compared. A 100 by 20 element
    // turned by 90 degrees gets a box of 20 by 100.
    const Vector2 corners[] = {place({}), place({size.x, 0}), place({0, size.y}), place(size)};
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vector2::x);
    const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vector2::y);
    return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}

} // namespace warren
