#include "app/gameplay/InventoryHUDCanvas.h"

#include "core/TransformExtensions.h"
#include "play/GameplayManager.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void InventoryHUDCanvas::LateUpdate() {
    OrderedMap<int> carried = CarriedItems();
    if (carried == _shown)
        return;
    Show(carried);
    _shown = std::move(carried);
}

OrderedMap<int> InventoryHUDCanvas::CarriedItems() const {
    OrderedMap<int> countByEntityName;
    const LevelEntity* player = _manager ? _manager->Environment().localPlayer : nullptr;
    if (!player || !player->itemInventoryComponent)
        return countByEntityName;
    for (const ItemComponent* item : player->itemInventoryComponent->Items()) {
        if (item->displayInHUD)
            countByEntityName[item->entity->entityName]++;
    }
    return countByEntityName;
}

void InventoryHUDCanvas::Show(const OrderedMap<int>& countByEntityName) {
    TransformExtensions::DestroyChildren(Owner());
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (const auto& [name, count] : countByEntityName) {
        const SceneObject& item = canvas.Make("carried_" + name, &Owner());
        Label& number = Child<Label>(*item.GetComponent<Element>(), "count");
        number.SetText("x" + std::to_string(count));
        number.Owner().SetActive(count > 1);
    }
}

} // namespace warren
