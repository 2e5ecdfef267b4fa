#include "workshop/editing/EditorNavigation.h"

#include "ui/Element.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/SelectableExtensions.h"

namespace warren {

void EditorNavigation::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
}

// Reacts when the back button is pressed, not when it's released. Otherwise the same press would also open the editor
// of the tile below the controller's pointer.
void EditorNavigation::UpdateActions(FormNavigationActionSet& actions) {
    if (TakePress(actions.back))
        onBackPressed.Raise();
    else
        FormNavigation::UpdateActions(actions);
}

// When moving sideways, prefers controls in the same row, even if one in another row is nearer.
Control* EditorNavigation::Neighbour(const Control& from, Nav direction) const {
    const auto isInRow = [row = from.GetComponent<Element>()->RectOnCanvas()](const Control& other) {
        const float middle = other.GetComponent<Element>()->MiddleOnCanvas().y;
        return middle > row.y && middle < row.YMax();
    };
    const bool isSideways = direction == Nav::Left || direction == Nav::Right;
    Control* inRow = isSideways ? SelectableExtensions::FindNearest(from, Owner(), direction, isInRow) : nullptr;
    return inRow ? inRow : SelectableExtensions::FindNearest(from, Owner(), direction);
}

} // namespace warren
