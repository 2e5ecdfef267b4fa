#pragma once

#include "ui/Element.h"

#include "engine/graphics/DrawList.h"

#include <string>

namespace warren {

// Where and how an element is drawn in this frame.
struct Painter {
    DrawList& list;
    DrawOrder order;
    Transform2D place; // from the element's lower left corner to the canvas
    Vector2 size;      // of the element
    Color tint;        // to be multiplied with one's own colours
    float pixelsPerUnit = 1;

    // The middle of the element, for whatever is drawn around its own middle.
    Transform2D Middle() const { return place * Transform2D::Of(size * 0.5f); }
};

// Something that an element shows; several on one object lie one over the other, in the order of the components.
// Figures, levels and whatever else an upper room can draw enter the interface as graphics of their own.
class Graphic : public Component {
public:
    // 0 when any size will do.
    virtual float WishWidth() { return 0; }
    virtual float WishHeight(float /*width*/) { return 0; }

    virtual void Draw(const Painter& painter) = 0;

    Color GetColor() const;
    void SetColor(Color color);

    static const Record<Graphic>& Settings();

protected:
    // The wish has changed.
    void Invalidate() const;

private:
    mutable Color _color = White;
    mutable std::string _colorName; // until somebody asks for the colour or gives it another
};

} // namespace warren
