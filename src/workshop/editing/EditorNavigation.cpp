#include "workshop/editing/EditorNavigation.h"

#include "ui/Element.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/SelectableExtensions.h"

namespace warren {

void EditorNavigation::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
}

// The press, not its end: with a controller it would open the next editor in the level below.
void EditorNavigation::UpdateActions(FormNavigationActionSet& actions) {
    if (TakePress(actions.back))
        onBackPressed.Raise();
    else
        FormNavigation::UpdateActions(actions);
}

// Sideways the same row comes first: what ends it may be farther away than the next row.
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
