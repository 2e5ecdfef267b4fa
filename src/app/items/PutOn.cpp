#include "app/items/PutOn.h"

#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/UserData.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/panels/ActivityView.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

// An item without an id is the default rabbit, which isn't in any inventory. To equip it, the current one is taken off.
Task<RequestResult<bool>> Request(const ItemInfo& item, const Item& worn, Component& asker) {
    auto& inventory = AppOf(asker).Client<ZBPRemoteInventoryManager>();
    if (item.inventoryItemId.empty())
        return inventory.UnequipItem(InventoryItemRequest{worn.inventoryItemId}, &asker);
    EquipItemRequest request;
    request.inventoryItemId = item.inventoryItemId;
    if (item.itemClass == ItemClass::Ring)
        request.rabbitInventoryItemId = worn.inventoryItemId;
    return inventory.EquipItem(request, &asker);
}

} // namespace

Task<bool> PutOn(ItemInfo item, Component& asker) {
    const ActivityView::Guard busy = AppOf(asker).DisplayActivityView();
    const Item before = UserData::Current().equippedRabbit;
    const auto response = co_await Request(item, before, asker);
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (!response.success)
        co_return false;
    if (item.itemClass == ItemClass::Ring) {
        UserData::UpdateEquippedRabbitRing(std::make_shared<ItemInfo>(std::move(item)));
        co_return true;
    }
    if (!item.equippedRing)
        item.equippedRing = before.equippedRing; // the player keeps wearing the ring
    UserData::UpdateEquippedRabbit(Item(item));
    co_return true;
}

} // namespace warren
