#pragma once

#include "engine/Event.h"
#include "level/Price.h"
#include "ui/EventToggleGroup.h"

#include <string>

namespace warren {

// The filter for lists of items. All these lists share it, and it is kept until the program ends.
class ItemFilter {
public:
    enum class ItemClassIndex { Rabbit, Ring };
    enum class CurrencyTypeIndex { Gem, Gold, Ether };

    Event<const std::string&, CurrencyType> onItemFilterChanged;

    static ItemFilter& Instance();
    static ItemClassIndex ToItemClassIndex(std::string_view itemClass);

    ItemClassIndex SelectedItemClassIndex() const { return _itemClass; }
    CurrencyTypeIndex SelectedCurrencyTypeIndex() const { return _currency; }
    bool IsRingsFilter() const { return _itemClass == ItemClassIndex::Ring; }
    std::string SelectedItemClass() const;
    CurrencyType SelectedCurrencyType() const;

    // Connects the page's toggles, which must be in the order of the enums. Either group can be null.
    void ListenToToggleGroups(EventToggleGroup* itemClasses, EventToggleGroup* currencies);
    void StopListening();

    // Selects both tabs. Raises `onItemFilterChanged` once, even if nothing has changed.
    void SelectTabIndex(ItemClassIndex itemClass, CurrencyTypeIndex currency);

private:
    void Listen();
    void Tell() const { onItemFilterChanged.Raise(SelectedItemClass(), SelectedCurrencyType()); }

    ItemClassIndex _itemClass = ItemClassIndex::Rabbit;
    CurrencyTypeIndex _currency = CurrencyTypeIndex::Gem;
    Ref<EventToggleGroup> _itemClasses;
    Ref<EventToggleGroup> _currencies;
    Subscription _itemClassSubscription;
    Subscription _currencySubscription;
};

} // namespace warren
