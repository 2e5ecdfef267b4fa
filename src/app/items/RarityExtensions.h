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

// How rare an item is, as players see it.
namespace RarityExtensions {

Color ToColor(Rarity rarity, const ColorPalette& palette);
// What such an item is shown before.
Color ToBackdrop(Rarity rarity);
// For words on a light ground, where the colour itself is too pale to be read.
Color ToInk(Rarity rarity);
// Its stars, as tags for a rich text.
std::string ToSpriteText(Rarity rarity);
// A term: "COMMON".
std::string ToTerm(Rarity rarity);
std::string ToLocalizedText(Rarity rarity, const Terms& terms);
// A term for whoever finds such an item: "Modal/YOU_FOUND_EPIC_RING", or "Modal/RING_FOUND" for a common one.
std::string ToFoundTitleTerm(Rarity rarity, std::string_view itemClass);

// Hidden for what is common.
void SetRarity(Label& text, Rarity rarity);

// The colours of what there is only once, for as long as the text is seen.
RoutineHandle FlashNFTColors(Label& text);

} // namespace RarityExtensions

} // namespace warren
