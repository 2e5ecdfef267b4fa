/*
 * Raises the click event only while the button is interactable, active and enabled.
 */
#include "ui/Button.h"

namespace warren {

void Button::Click() {
    if (IsInteractable() && IsActiveAndEnabled())
        onClick.Raise();
}

} // namespace warren
