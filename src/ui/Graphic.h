#pragma once

#include "ui/Element.h"

#include "engine/graphics/DrawList.h"

#include <string>

namespace warren {

// Where and how an element is drawn in this frame.
struct Painter {
    DrawList& list;
    DrawOrder order;
    Transform2D place; // converts points relative to the element's lower left corner to canvas units
    Vector2 size;      // of the element
    Color tint;        // to be multiplied with the graphic's own colours
    float pixelsPerUnit = 1;

    // Converts points relative to the middle of the element to canvas units.
    Transform2D Middle() const { return place * Transform2D::Of(size * 0.5f); }
};

// Draws something in its element. Several graphics on one object are drawn over each other, in the order of the
// components. Higher modules derive from it to show characters or levels in the interface.
class Graphic : public Component {
public:
    // The preferred size; 0 if the graphic fits any size.
    virtual float WishWidth() { return 0; }
    virtual float WishHeight(float /*width*/) { return 0; }

    virtual void Draw(const Painter& painter) = 0;

    Color GetColor() const;
    void SetColor(Color color);

    static const Record<Graphic>& Settings();

protected:
    // Call this when the preferred size has changed.
    void Invalidate() const;

private:
    mutable Color _color = White;
    mutable std::string _colorName; // from the template; empty once the colour has been read or set
};

} // namespace warren
