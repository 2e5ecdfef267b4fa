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

// Where an element stands in the room that its parent gives it. Without a size of its own it fills that room when it is
// said to, and is as large as its content wishes otherwise.
enum class AlignX : uint8_t { Fill, Left, Center, Right };
enum class AlignY : uint8_t { Fill, Top, Center, Bottom };

inline constexpr EnumName AlignXNames[] = {{"Fill", 0}, {"Left", 1}, {"Center", 2}, {"Right", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<AlignX> = AlignXNames;
inline constexpr EnumName AlignYNames[] = {{"Fill", 0}, {"Top", 1}, {"Center", 2}, {"Bottom", 3}};
template<> inline constexpr std::span<const EnumName> NamesOf<AlignY> = AlignYNames;

// Widths at the edges. `x` and `y` count at both sides, besides what each side has.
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
    // What they leave of a rectangle.
    Rect Inside(Rect rect) const {
        return {rect.x + Left(), rect.y + Bottom(), rect.width - Width(), rect.height - Height()};
    }

    friend bool operator==(const Insets&, const Insets&) = default;
};

// What the layout knows of an element. All lengths are canvas units.
struct Place {
    AlignX x = AlignX::Fill;
    AlignY y = AlignY::Fill;
    float width = 0; // 0: as above
    float height = 0;
    float minWidth = 0;
    float maxWidth = 0; // 0: no limit
    float minHeight = 0;
    float grow = 0;          // its share of the room that is left over in a row or column, or that is missing
    Insets margin;           // around it
    Insets padding;          // between its edge and its children
    Vector2 anchorMin;       // the part of the parent that is its room, in shares from the lower left corner;
    Vector2 anchorMax{1, 1}; // rows, columns and grids give it a room themselves
    bool isFree = false;     // stands in its parent as if that had no row, column or grid, and takes no room there
};

// A rectangle of the interface. Every object below a canvas has one. Its children lie one over the other, each where
// its own place says, unless a `Row`, `Column` or `Grid` on the same object puts them side by side.
//
// The object's position, rotation and scale move what is seen away from there, and never cost a layout: that is what
// animations use.
class Element final : public Component {
public:
    Color tint = White;        // of all that is drawn here and below
    Vector2 pivot{0.5f, 0.5f}; // what it turns and grows around, in shares of its size
    bool clips = false;        // whether what sticks out is cut off, and can't be touched
    bool isTouchable = true;   // with all below it

    static const Record<Element>& Settings();

    const Place& GetPlace() const { return _place; }
    // To change it; the next layout follows.
    Place& EditPlace() {
        Invalidate();
        return _place;
    }

    // Puts the point (x, y) of the element on the same point of its parent, both in shares from the lower left corner.
    // Exact for edges and middles. The element needs a width of its own.
    void SetAnchorPoint(float x, float y);
    // Makes the element as large as the room between its anchors, and returns it.
    Element& FillParent();

    // Something that decides the size or the place of this element or of a child has changed.
    void Invalidate();

    Element* Parent() const;
    // Null only while the object belongs to no canvas.
    Canvas* GetCanvas() const;

    // As of the last layout.
    Vector2 Size() const { return {_rect.width, _rect.height}; }

    // From its own lower left corner to that of its parent, and to that of the canvas, as it is seen now.
    Transform2D ToParent() const;
    Transform2D ToCanvas() const;
    // The upright box around it there.
    Rect RectOnCanvas() const;
    Vector2 MiddleOnCanvas() const;

    // Calls visit(Element&) for each child that is switched on, from back to front.
    template<class Visit> void ForEachChild(Visit visit) const {
        const auto& children = Owner().Children();
        for (size_t i = 0; i < children.size(); ++i) {
            if (!children[i]->IsActive())
                continue;
            if (Element* child = children[i]->GetComponent<Element>())
                visit(*child);
        }
    }

    // What layouts ask and say. Sizes are with the margins.
    float WishWidth() const;
    float WishHeight(float width) const; // when it gets that width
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
    mutable float _wishWidth = -1; // below 0: not known
    mutable float _wishHeight = -1;
    mutable float _heightIsForWidth = -1;
};

// Which point leads there. In something flat any is as good.
Vector2 Inverse(const Transform2D& place, Vector2 point);

// The upright box around a rectangle with its corner at 0, 0.
Rect BoxAround(const Transform2D& place, Vector2 size);

} // namespace warren
