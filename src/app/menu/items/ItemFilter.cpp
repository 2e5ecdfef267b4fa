/*
 * Keeps the selected item class and currency, and keeps them in step with the toggles of the page
 * that connected last. A toggle stores its index and then raises the event with both selections,
 * while SelectTabIndex goes the other way and moves the toggles.
 */
#include "app/menu/items/ItemFilter.h"

#include "backend/records/Item.h"
#include "engine/PerGame.h"

namespace warren {

ItemFilter& ItemFilter::Instance() {
    static PerGame<ItemFilter> filter;
    return *filter;
}

// Any class other than the ring, even an unknown one, leads to the rabbit tab.
ItemFilter::ItemClassIndex ItemFilter::ToItemClassIndex(std::string_view itemClass) {
    return itemClass == ItemClass::Ring ? ItemClassIndex::Ring : ItemClassIndex::Rabbit;
}

std::string ItemFilter::SelectedItemClass() const {
    return IsRingsFilter() ? ItemClass::Ring : ItemClass::Rabbit;
}

CurrencyType ItemFilter::SelectedCurrencyType() const {
    switch (_currency) {
    case CurrencyTypeIndex::Gem:
        return CurrencyType::Gems;
    case CurrencyTypeIndex::Gold:
        return CurrencyType::Gold;
    default:
        return CurrencyType::Ether;
    }
}

void ItemFilter::ListenToToggleGroups(EventToggleGroup* itemClasses, EventToggleGroup* currencies) {
    _itemClasses = itemClasses;
    _currencies = currencies;
    Listen();
}

void ItemFilter::Listen() {
    if (_itemClasses) {
        // The index is stored before Tell, which reads the selection from the fields.
        _itemClassSubscription = _itemClasses->onActiveTogglesChanged.Add([this](ToggleGroup&, Toggle&, int index) {
            _itemClass = static_cast<ItemClassIndex>(index);
            Tell();
        });
    }
    if (_currencies) {
        _currencySubscription = _currencies->onActiveTogglesChanged.Add([this](ToggleGroup&, Toggle&, int index) {
            _currency = static_cast<CurrencyTypeIndex>(index);
            Tell();
        });
    }
}

// Ends the subscriptions but keeps the groups, so that Listen can connect them again.
void ItemFilter::StopListening() {
    _itemClassSubscription.End();
    _currencySubscription.End();
}

void ItemFilter::SelectTabIndex(ItemClassIndex itemClass, CurrencyTypeIndex currency) {
    // With the handlers still connected, moving the toggles could raise the event for each group,
    // the first time with one toggle still on its old tab. So they are disconnected, both are
    // moved, and a single Tell follows.
    StopListening();
    _itemClass = itemClass;
    _currency = currency;
    if (_itemClasses)
        _itemClasses->ActivateToggleIndex(static_cast<int>(itemClass));
    if (_currencies)
        _currencies->ActivateToggleIndex(static_cast<int>(currency));
    Listen();
    Tell();
}

} // namespace warren
