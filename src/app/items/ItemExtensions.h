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

// Passes text such as "Nimbus #12" to the completion, as rich text and with coloured stars if requested. Does nothing
// if the caller is destroyed before.
void GetFormattedName(const ItemInfo& item, Component& caller, bool includeRarityStars,
                      const std::function<void(const std::string& richText)>& completion);

// Shows the item on the sheet that asks the player about it.
ItemSkeletonGraphic& DisplayItemPreview(const PulloutActionSheet& sheet, const ItemInfo& item);

} // namespace ItemExtensions

namespace ItemClassExtensions {

Color GetTextColor(std::string_view itemClass, const ColorPalette& palette);
// The term for the item class, such as "StoreProduct/RINGS". Empty if it has none.
std::string ToTerm(std::string_view itemClass, bool isPlural);
// The term for the button that equips an item of this class.
std::string_view ToWearTerm(std::string_view itemClass);
std::string ToLocalizedString(std::string_view itemClass, bool isPlural, const Terms& terms);

} // namespace ItemClassExtensions

} // namespace warren
