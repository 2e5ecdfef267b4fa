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

// An item without an id is the default rabbit, which isn't in any inventory. To equip it, the current rabbit is taken
// off.
Task<RequestResult<bool>> Request(const ItemInfo& item, const Item& worn, Component& requester) {
    auto& inventory = AppOf(requester).Client<ZBPRemoteInventoryManager>();
    if (item.inventoryItemId.empty())
        return inventory.UnequipItem(InventoryItemRequest{worn.inventoryItemId}, &requester);
    EquipItemRequest request;
    request.inventoryItemId = item.inventoryItemId;
    if (item.itemClass == ItemClass::Ring)
        request.rabbitInventoryItemId = worn.inventoryItemId;
    return inventory.EquipItem(request, &requester);
}

} // namespace

Task<bool> PutOn(ItemInfo item, Component& requester) {
    const ActivityView::Guard busy = AppOf(requester).DisplayActivityView();
    const Item before = UserData::Current().equippedRabbit;
    const auto response = co_await Request(item, before, requester);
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
