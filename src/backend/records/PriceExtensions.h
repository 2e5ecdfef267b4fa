#pragma once

#include "engine/Color.h"
#include "level/Price.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

class IStoreProduct;

namespace CurrencyTypeExtensions {

// Gems and gold, which players can earn in the game.
constexpr bool IsSoftCurrency(CurrencyType currency) {
    return currency == CurrencyType::Gems || currency == CurrencyType::Gold;
}

// Empty if the currency isn't an item.
std::string_view ToItemClass(CurrencyType currency);

// The name of the currency's icon, and the markup that shows it. Empty if there is none.
std::string_view ToSprite(CurrencyType currency);
std::string ToSpriteText(CurrencyType currency);
std::string AppendCurrencySprite(std::string_view text, CurrencyType currency);

} // namespace CurrencyTypeExtensions

// Formats prices as markup: the text in the given colour, followed by the currency's icon.
namespace PriceExtensions {

std::string ToRichTextFormattedPriceString(std::string_view text, CurrencyType currency, const Color& textColor);
// The price as it is shown on the product's button.
std::string ToRichTextFormattedPriceString(const IStoreProduct& product, const Color& textColor);

// Formats the number without thousands separators. Solana amounts are in billionths, and are shown with two decimals.
std::string ToRichTextFormattedPriceString(int64_t amount, CurrencyType currency, const Color& textColor);

} // namespace PriceExtensions

} // namespace warren
