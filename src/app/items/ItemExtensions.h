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

// "#12" in the colour of its rarity. A unique item says "1/1".
void ConfigureNumberText(const ItemInfo& item, const Item& kind, Label& text);

// "Nimbus #12" as a rich text, perhaps with its stars and in their colour. Nobody is told when the caller is gone by
// then.
void GetFormattedName(const ItemInfo& item, Component& caller, bool includeRarityStars,
                      const std::function<void(const std::string& richText)>& completion);

// On the sheet that asks about the item.
ItemSkeletonGraphic& DisplayItemPreview(const PulloutActionSheet& sheet, const ItemInfo& item);

} // namespace ItemExtensions

namespace ItemClassExtensions {

Color GetTextColor(std::string_view itemClass, const ColorPalette& palette);
// A term, "StoreProduct/RINGS"; empty for what has no name.
std::string ToTerm(std::string_view itemClass, bool isPlural);
// What the button says that puts it on.
std::string_view ToWearTerm(std::string_view itemClass);
std::string ToLocalizedString(std::string_view itemClass, bool isPlural, const Terms& terms);

} // namespace ItemClassExtensions

} // namespace warren
