/*
 * Finds the parts of a list row by name when it is created, and passes button clicks on to the
 * cell.
 */
#include "ui/ListCells.h"

#include "core/TransformExtensions.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Label.h"
#include "ui/Picture.h"

namespace warren {

void IconTextCell::OnCreate() {
    const SceneObject* iconObject = TransformExtensions::FindRecursive(Owner(), "Icon");
    const SceneObject* textObject = TransformExtensions::FindRecursive(Owner(), "Text");
    icon = iconObject ? iconObject->GetComponent<Picture>() : nullptr;
    text = textObject ? textObject->GetComponent<Label>() : nullptr;
}

void IconTextButtonCell::OnCreate() {
    IconTextCell::OnCreate();
    button = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "Button"));
    // Calls the virtual method, so a derived cell can replace what a click does.
    if (button)
        button->onClick.AddForever([this] { OnButtonClick(); });
}

} // namespace warren
