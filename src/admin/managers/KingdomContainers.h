#pragma once

#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/records/LevelEditing.h"
#include "core/ListExtensions.h"

#include <algorithm>
#include <cstddef>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// The kingdom contains realms, a realm contains level packs, and a pack contains levels. These functions have the same
// names for all of them, so that templates can handle each in the same way.
namespace warren {

template<class Container>
using ItemIn = typename std::remove_cvref_t<decltype(std::declval<Container>().ContainedItems())>::value_type;

// Creates an item that the backend doesn't know yet.
Realm NewItemFor(const Kingdom& kingdom);
LevelPack NewItemFor(const Realm& realm);
Level NewItemFor(const LevelPack& pack);

inline std::vector<Realm>& ItemsOf(Kingdom& kingdom) {
    return kingdom.realms;
}
inline std::vector<LevelPack>& ItemsOf(Realm& realm) {
    return realm.levelPacks;
}
inline std::vector<Level>& ItemsOf(LevelPack& pack) {
    return pack.levels;
}

// The community's realm is always the last one, and can't be moved or deleted.
template<class Item> bool IsFixed(const Item& item) {
    return item.id == CommunityRealmId;
}

template<class Container> Container WithItemMoved(Container container, size_t from, size_t to) {
    ListExtensions::MoveItem(ItemsOf(container), static_cast<int>(from), static_cast<int>(to));
    return container;
}

// The index of the item with this id, or the number of items if none has it.
template<class Item> size_t PlaceOf(const std::vector<Item>& items, std::string_view id) {
    return static_cast<size_t>(std::ranges::find(items, id, &Item::id) - items.begin());
}

// The index of the container that has the item, or the number of containers if none has it.
template<class Container> size_t PlaceOfContainer(const std::vector<Container>& containers, std::string_view itemId) {
    const auto holder = std::ranges::find_if(containers, [itemId](const Container& container) {
        return PlaceOf(container.ContainedItems(), itemId) < container.ContainedItems().size();
    });
    return static_cast<size_t>(holder - containers.begin());
}

} // namespace warren
