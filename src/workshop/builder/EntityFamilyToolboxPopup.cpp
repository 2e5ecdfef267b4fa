/*
 * Adds an EntityToolbox to its object and lets the keyboard pick from it by position in the
 * toolbox's names, with -1 if the selected kind isn't among them.
 */
#include "workshop/builder/EntityFamilyToolboxPopup.h"

#include "engine/SceneObject.h"

#include <algorithm>

namespace warren {

void EntityFamilyToolboxPopup::OnCreate() {
    SelectElementListener::OnCreate();
    _toolbox = &Owner().AddComponent<EntityToolbox>();
}

int EntityFamilyToolboxPopup::SelectedElement() const {
    const std::vector<std::string>& names = _toolbox->Names();
    const auto selected = std::ranges::find(names, selectedFamilyMemberName);
    return selected == names.end() ? -1 : static_cast<int>(selected - names.begin());
}

void EntityFamilyToolboxPopup::SelectElement(int index) {
    // Cards exist only for the open page, so a name on another page raises nothing.
    if (EntityToolboxItem* item = _toolbox->GetToolboxItem(_toolbox->Names()[static_cast<size_t>(index)]))
        onSelectFamilyEntityItem.Raise(*item);
}

} // namespace warren
