/*
 * Fills one row of item cards and reports which item the player selects or deselects. OnCreate()
 * gives each of the four places a card. Configure() can then run repeatedly on the same cards, so
 * it resets every one before it fills those that have an item. The column number links a card with
 * its item, both in the toggles' handlers and in ForEachCard().
 */
#include "app/items/ItemCollectionCell.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "ui/Child.h"

#include <utility>

namespace warren {

namespace {

// Whether this equipped ring belongs to a rabbit that the player isn't using now. When the player changes rabbits, the
// ring moves to the new rabbit, unless that rabbit already has a ring.
bool IsWornByOther(const InventoryItem& item) {
    const auto& ring = UserData::Current().equippedRabbit.equippedRing;
    // If ring 7 is equipped and the current rabbit wears ring 9 or none, the result is true; if it
    // wears ring 7, false.
    return item.itemClass == ItemClass::Ring && item.user == User::Current().id &&
           !(ring && ring->inventoryItemId == item.id);
}

} // namespace

void ItemCollectionCell::OnCreate() {
    constexpr std::array<std::string_view, ColumnCount> Places = {"first", "second", "third", "fourth"};
    for (size_t i = 0; i < ColumnCount; ++i)
        _cards[i] = &Child<Element>(*this, Places[i]).Owner().AddComponent<NonConsumableItemCardToggle>();
}

void ItemCollectionCell::Configure(std::span<const InventoryItem> items, ToggleGroup* group,
                                   ItemCallback onItemSelected, ItemCallback onItemDeselected,
                                   const ToggleCallback& onToggleCreated) {
    // Keeps copies, because a toggle reports its item long after this call, when the caller's span
    // may be gone.
    _inventoryItems.assign(items.begin(), items.end());
    _onItemSelected = std::move(onItemSelected);
    _onItemDeselected = std::move(onItemDeselected);
    for (size_t i = 0; i < ColumnCount; ++i) {
        NonConsumableItemCardToggle& card = *_cards[i];
        // An unused card is invisible, but keeps its width.
        const bool isTaken = i < items.size();
        card.GetComponent<Element>()->tint.a = isTaken ? 1.f : 0.f;
        card.GetComponent<Element>()->isTouchable = isTaken;
        Toggle& toggle = card.GetToggle();
        // Handlers of the previous items would otherwise stay and run beside the new one.
        toggle.onValueChanged.Clear();
        toggle.SetIsOnSilently(false);
        toggle.SetEnabled(isTaken);
        if (!isTaken)
            continue;
        card.Configure(items[i]);
        if (items[i].IsForSale())
            card.SetBanner("Pullout/Profile/FOR_SALE");
        else if (items[i].isEquipped)
            card.SetBanner(IsWornByOther(items[i]) ? "Pullout/MyItems/WORN_BY_OTHER" : "Pullout/MyItems/EQUIPPED");
        // Must follow card.Configure(), which gets no preview group here and so disables the
        // toggle and clears its group.
        toggle.SetEnabled(true);
        toggle.SetGroup(group);
        if (onToggleCreated)
            onToggleCreated(toggle, items[i]);
        // Comes after onToggleCreated, so that a toggle which that callback switches on doesn't
        // report a selection.
        toggle.onValueChanged.AddForever([this, i](bool isOn) { OnToggleChanged(i, isOn); });
    }
}

void ItemCollectionCell::ForEachCard(
    const std::function<void(NonConsumableItemCardToggle&, const InventoryItem&)>& visit) const {
    for (size_t i = 0; i < _inventoryItems.size(); ++i)
        visit(*_cards[i], _inventoryItems[i]);
}

void ItemCollectionCell::OnToggleChanged(size_t column, bool isOn) const {
    const ItemCallback& callback = isOn ? _onItemSelected : _onItemDeselected;
    if (callback)
        callback(_inventoryItems[column]);
}

} // namespace warren
