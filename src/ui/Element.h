#pragma once

#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/EnumNames.h"
#include "engine/Rect.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Transform2D.h"

#include <cstdint>
#include <span>

namespace warren {

class Canvas;

// Where an element is placed in the area that its parent gives it. With `Fill` it fills the area, otherwise it is as
// large as its content. A width or height of its own overrides both.
enum class AlignX : uint8_t { Fill, Left, Center, Right };
enum class AlignY : uint8_t { Fill, Top, Center, Bottom };

inline constexpr EnumName AlignXNames[] = {{"Fill", 0}, {"Left", 1}, {"Center", 2}, {"Right", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<AlignX> = AlignXNames;
inline constexpr EnumName AlignYNames[] = {{"Fill", 0}, {"Top", 1}, {"Center", 2}, {"Bottom", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<AlignY> = AlignYNames;

// Distances from the edges of a rectangle. `x` and `y` are added on both sides.
struct Insets {
    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;
    float x = 0;
    float y = 0;

    float Left() const { return left + x; }
    float Bottom() const { return bottom + y; }
    float Width() const { return left + right + 2 * x; }
    float Height() const { return top + bottom + 2 * y; }
    // Returns the part of `rect` inside the insets.
    Rect Inside(Rect rect) const {
        return {rect.x + Left(), rect.y + Bottom(), rect.width - Width(), rect.height - Height()};
    }

    friend bool operator==(const Insets&, const Insets&) = default;
};

// Layout settings of an element. All lengths are in canvas units.
struct Place {
    AlignX x = AlignX::Fill;
    AlignY y = AlignY::Fill;
    float width = 0;  // 0: as wide as the area if `x` is `Fill`, otherwise as wide as the content
    float height = 0; // 0: as high as the area if `y` is `Fill`, otherwise as high as the content
    float minWidth = 0;
    float maxWidth = 0; // 0: no limit
    float minHeight = 0;
    float grow = 0;          // share of the space that is left over or missing in a row or column
    Insets margin;           // outside the element
    Insets padding;          // between its edge and its children
    Vector2 anchorMin;       // lower left corner of the element's area, as fractions of the parent's size
    Vector2 anchorMax{1, 1}; // upper right corner of the element's area; a row, column or grid ignores both corners
    bool isFree = false;     // ignores the row, column or grid of its parent, and takes no space there
};

// A rectangle of the interface. Every object below a canvas has one. Children overlap, each placed by its own `Place`,
// unless a `Row`, `Column` or `Grid` on the same object arranges them side by side.
//
// Animations change the object's position, rotation and scale: these only move what is drawn, and need no new layout.
class Element final : public Component {
public:
    Color tint = White;        // multiplied with the colours of this element and everything below it
    Vector2 pivot{0.5f, 0.5f}; // centre of rotation and scaling, as fractions of the size
    bool clips = false;        // hides content beyond the edges, and ignores touches there
    bool isTouchable = true;   // false: ignores touches, also those on its children

    static const Record<Element>& Settings();

    const Place& GetPlace() const { return _place; }
    // Use this to change the settings. The next layout applies them.
    Place& EditPlace() {
        Invalidate();
        return _place;
    }

    // Aligns the element with its parent: (0, 0) puts it into the lower left corner, (1, 1) into the upper right
    // corner. Values in between centre it at that point of the parent. The element needs a width of its own.
    void SetAnchorPoint(float x, float y);
    // Makes the element fill the area between its anchors, and returns the element.
    Element& FillParent();

    // Call this when something has changed that affects the size or position of this element or of a child.
    void Invalidate();

    Element* Parent() const;
    // Null only if the object belongs to no canvas.
    Canvas* GetCanvas() const;

    // The size after the last layout.
    Vector2 Size() const { return {_rect.width, _rect.height}; }

    // Convert points relative to the element's lower left corner to points relative to that of its parent or of the
    // canvas. Running animations are included.
    Transform2D ToParent() const;
    Transform2D ToCanvas() const;
    // The bounding box in canvas units.
    Rect RectOnCanvas() const;
    Vector2 MiddleOnCanvas() const;

    // Calls visit(Element&) for each active child, from back to front.
    template<class Visit> void ForEachChild(Visit visit) const {
        const auto& children = Owner().Children();
        for (size_t i = 0; i < children.size(); ++i) {
            if (!children[i]->IsActive())
                continue;
            if (Element* child = children[i]->GetComponent<Element>())
                visit(*child);
        }
    }

    // Preferred sizes, used by layouts. They include the margins.
    float WishWidth() const;
    float WishHeight(float width) const; // preferred height if the element is `width` wide
    void PutInto(Rect room);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;

    float ContentWidth() const;
    float ContentHeight(float width) const;
    float LimitWidth(float width) const;
    float WidthIn(float room) const;
    void SetRect(Rect rect);
    void Arrange();

    Place _place;
    Rect _rect;
    bool _isDirty = true;
    mutable Canvas* _canvas = nullptr;
    mutable float _wishWidth = -1; // below 0: not computed yet
    mutable float _wishHeight = -1;
    mutable float _heightIsForWidth = -1;
};

// Returns the point that `place` maps to `point`, or (0, 0) if `place` is degenerate.
Vector2 Inverse(const Transform2D& place, Vector2 point);

// The bounding box of the rectangle from (0, 0) to `size` after the transform.
Rect BoxAround(const Transform2D& place, Vector2 size);

} // namespace warren
