#include "workshop/builder/EntityFamilyToolboxPopup.h"

#include "core/PlayerActionExtensions.h"
#include "engine/Scene.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

#include <algorithm>

namespace warren {

void EntityFamilyToolboxPopup::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    _toolbox = &Owner().AddComponent<EntityToolbox>();
}

void EntityFamilyToolboxPopup::UpdateActions(SelectElementActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (TakePress(actions.previousElement)) {
        SelectNeighbour(-1);
    } else if (TakePress(actions.nextElement)) {
        SelectNeighbour(1);
    } else if (TakePress(actions.selectElement)) {
        const InputDevices& devices = *KeyListenerManager::Find(GetScene())->Devices();
        SelectEntityAtIndex(PlayerActionExtensions::GetBindingIndexPressed(actions.selectElement, devices));
    }
}

void EntityFamilyToolboxPopup::SelectNeighbour(int step) {
    const std::vector<std::string>& names = _toolbox->Names();
    const auto count = static_cast<int>(names.size());
    const auto current = static_cast<int>(std::ranges::find(names, selectedFamilyMemberName) - names.begin());
    SelectEntityAtIndex(current == count ? 0 : (current + step + count) % count);
}

void EntityFamilyToolboxPopup::SelectEntityAtIndex(int index) {
    const std::vector<std::string>& names = _toolbox->Names();
    if (index < 0 || static_cast<size_t>(index) >= names.size())
        return;
    EntityToolboxItem* item = _toolbox->GetToolboxItem(names[static_cast<size_t>(index)]);
    if (item && item->IsAvailable())
        onSelectFamilyEntityItem.Raise(*item);
}

} // namespace warren
