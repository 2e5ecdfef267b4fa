#pragma once

#include "backend/records/Item.h"
#include "engine/Color.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

class ColorPalette;
class Component;
class ItemSkeletonGraphic;
class Label;
class PulloutActionSheet;
class Terms;

namespace ItemExtensions {

// Shows "#12" in the colour of the item's rarity, or "1/1" for a unique item.
void ConfigureNumberText(const ItemInfo& item, const Item& kind, Label& text);

// Passes "Nimbus #12" as rich text, with coloured stars if requested. The completion doesn't run if the caller has been
// destroyed meanwhile.
void GetFormattedName(const ItemInfo& item, Component& caller, bool includeRarityStars,
                      const std::function<void(const std::string& richText)>& completion);

// Shows the item on the sheet that asks the player about it.
ItemSkeletonGraphic& DisplayItemPreview(const PulloutActionSheet& sheet, const ItemInfo& item);

} // namespace ItemExtensions

namespace ItemClassExtensions {

Color GetTextColor(std::string_view itemClass, const ColorPalette& palette);
// The term for its name, such as "StoreProduct/RINGS". Empty if it has none.
std::string ToTerm(std::string_view itemClass, bool isPlural);
// The term for the button that equips such an item.
std::string_view ToWearTerm(std::string_view itemClass);
std::string ToLocalizedString(std::string_view itemClass, bool isPlural, const Terms& terms);

} // namespace ItemClassExtensions

} // namespace warren
