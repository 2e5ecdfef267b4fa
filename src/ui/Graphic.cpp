/*
 * Holds a graphic's colour, which a palette name may supply on first reading.
 */
#include "ui/Graphic.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"

#include <utility>

namespace warren {

const Record<Graphic>& Graphic::Settings() {
    static const Record<Graphic> Fields = {Component::Settings(), {"color", &Graphic::_colorName}};
    return Fields;
}

Color Graphic::GetColor() const {
    // The exchange empties the name, so the palette is asked once.
    if (!_colorName.empty())
        _color = MediaOf(*this).palette.Get(std::exchange(_colorName, {}));
    return _color;
}

void Graphic::SetColor(Color color) {
    // Otherwise a name that hasn't been looked up yet would replace this colour in GetColor.
    _colorName.clear();
    _color = color;
}

void Graphic::Invalidate() const {
    if (Element* element = GetComponent<Element>())
        element->Invalidate();
}

} // namespace warren
