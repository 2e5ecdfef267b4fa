#pragma once

#include "backend/records/Item.h"
#include "engine/Color.h"
#include "engine/Routine.h"

#include <string>
#include <string_view>

namespace warren {

class ColorPalette;
class Label;
class Terms;

// How the rarity of an item is shown to players.
namespace RarityExtensions {

Color ToColor(Rarity rarity, const ColorPalette& palette);
// The background colour for items of this rarity.
Color ToBackdrop(Rarity rarity);
// The colour for text on a light background, where ToColor() is too pale.
Color ToInk(Rarity rarity);
// The stars for the rarity, as tags for rich text.
std::string ToSpriteText(Rarity rarity);
// The term for the rarity's name, such as "COMMON".
std::string ToTerm(Rarity rarity);
std::string ToLocalizedText(Rarity rarity, const Terms& terms);
// The term for the title when a player finds such an item: "Modal/YOU_FOUND_EPIC_RING", or "Modal/RING_FOUND" for a
// common one.
std::string ToFoundTitleTerm(Rarity rarity, std::string_view itemClass);

// Shows the rarity as text, and hides the label for common items.
void SetRarity(Label& text, Rarity rarity);

// Shows the label in changing colours, for unique items. Stops when the label is destroyed.
RoutineHandle FlashNFTColors(Label& text);

} // namespace RarityExtensions

} // namespace warren
