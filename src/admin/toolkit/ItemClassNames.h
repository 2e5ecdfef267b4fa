/*
 * Translates the item classes used in records into names for administrators. The table is searched
 * from the start, so if a class were listed twice, its first entry would count.
 */
#pragma once

#include "backend/records/Item.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

namespace warren {

struct ItemClassName {
    std::string_view itemClass;
    std::string_view name; // in the plural
};

// The names of item classes in the screens for administrators.
inline constexpr std::array ItemClassNames = {ItemClassName{ItemClass::Rabbit, "Rabbits"},
                                              ItemClassName{ItemClass::Ring, "Rings"},
                                              ItemClassName{ItemClass::Hint, "Hints"},
                                              ItemClassName{ItemClass::SlowTime, "Slow times"},
                                              ItemClassName{ItemClass::LevelSlot, "Level slots"},
                                              ItemClassName{ItemClass::Gem, "Gems"},
                                              ItemClassName{ItemClass::Gold, "Gold"},
                                              ItemClassName{ItemClass::WhitelistKey, "Early access"}};

// A class that is not in the table is returned unchanged, so a new kind of item still has a
// readable label. The result is a string of its own, because in that case the view may point to
// text that the caller soon discards.
inline std::string NameOfItemClass(std::string_view itemClass) {
    const auto known = std::ranges::find(ItemClassNames, itemClass, &ItemClassName::itemClass);
    return std::string(known == ItemClassNames.end() ? itemClass : known->name);
}

} // namespace warren
