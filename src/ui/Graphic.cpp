#include "ui/Graphic.h"

namespace warren {

void Graphic::Invalidate() const {
    if (Element* element = GetComponent<Element>())
        element->Invalidate();
}

} // namespace warren
