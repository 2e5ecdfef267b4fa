/*
 * Sorts item class names into unique items and currencies, builds the fallback item of a class,
 * and maps the item types to named record members. Each Describe specialization pairs a name in
 * the record with a pointer to the C++ member that holds the value. The record of Item starts with
 * that of ItemInfo, so the shared members are listed once.
 */
#include "backend/records/Item.h"

#include "engine/Record.h"

namespace warren {

bool ItemClass::IsItemItemClass(std::string_view itemClass) {
    return itemClass == Rabbit || itemClass == Ring;
}

bool ItemClass::IsCurrencyItemClass(std::string_view itemClass) {
    return itemClass == Gold || itemClass == Gem;
}

// Gives an empty optional for a class that isn't a currency: "gem" gives Gems, but "rabbit" gives
// nothing. It accepts the same two classes as IsCurrencyItemClass, so a new currency must be added
// to both.
std::optional<CurrencyType> ItemClass::ToCurrencyType(std::string_view itemClass) {
    if (itemClass == Gold)
        return CurrencyType::Gold;
    if (itemClass == Gem)
        return CurrencyType::Gems;
    return {};
}

// Fills only the ItemInfo part. The catalogue members keep their defaults, such as an empty id and
// Rarity::Common, and a ring in equippedRing is shared with `info`, not cloned.
Item::Item(const ItemInfo& info) : ItemInfo(info) {}

Item DefaultItem(const std::string& itemClass) {
    Item item;
    item.itemClass = itemClass;
    // Compares the text, not pointers, as itemClass is a std::string. "rabbit" gives "marigold",
    // while "ring" gives "default".
    item.skinName = itemClass == ItemClass::Rabbit ? "marigold" : "default";
    return item;
}

template<> Record<MonthDay> Describe() {
    return {
        {"month", &MonthDay::month, Field::Updatable},
        {"day", &MonthDay::day, Field::Updatable},
    };
}

template<> Record<DateRange> Describe() {
    return {
        {"start", &DateRange::start, Field::Updatable},
        {"end", &DateRange::end, Field::Updatable},
    };
}

template<> Record<ItemInfo> Describe() {
    return {
        {"itemClass", &ItemInfo::itemClass, Field::Updatable},
        {"skinName", &ItemInfo::skinName, Field::Updatable},
        {"inventoryItemId", &ItemInfo::inventoryItemId},
        {"numberId", &ItemInfo::numberId},
        {"nftTokenId", &ItemInfo::nftTokenId},
        {"equippedRing", &ItemInfo::equippedRing},
    };
}

// The id, the product, the remaining supply and isAvailable lack the Updatable flag that the other
// catalogue members carry.
template<> Record<Item> Describe() {
    return {
        RecordOf<ItemInfo>(),
        {"id", &Item::id},
        {"storeProduct", &Item::storeProduct},
        {"displayName", &Item::displayName, Field::Updatable},
        {"initialSupply", &Item::initialSupply, Field::Updatable},
        {"minAppVersion", &Item::minAppVersion, Field::Updatable},
        {"rarity", &Item::rarity, Field::Updatable},
        {"availability", &Item::availability, Field::Updatable},
        {"pools", &Item::pools, Field::Updatable},
        {"remainingSupply", &Item::remainingSupply},
        {"isAvailable", &Item::isAvailable},
    };
}

} // namespace warren
