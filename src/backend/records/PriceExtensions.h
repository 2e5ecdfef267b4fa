#pragma once

#include "engine/Color.h"
#include "level/Price.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

class IStoreProduct;

namespace CurrencyTypeExtensions {

// Gems and gold, which players earn and spend.
constexpr bool IsSoftCurrency(CurrencyType currency) {
    return currency == CurrencyType::Gems || currency == CurrencyType::Gold;
}

// Empty for a currency that is no item.
std::string_view ToItemClass(CurrencyType currency);

// Its picture, and markup for it; empty when it has none.
std::string_view ToSprite(CurrencyType currency);
std::string ToSpriteText(CurrencyType currency);
std::string AppendCurrencySprite(std::string_view text, CurrencyType currency);

} // namespace CurrencyTypeExtensions

// Prices as markup: in the colour that the interface gives to the currency, and followed by its picture.
namespace PriceExtensions {

std::string ToRichTextFormattedPriceString(std::string_view text, CurrencyType currency, const Color& textColor);
std::string ToRichTextFormattedPriceString(const IStoreProduct& product, const Color& textColor); // as on its button

// The digits aren't grouped. Of Solana, which is counted in billionths, there are two decimals.
std::string ToRichTextFormattedPriceString(int64_t amount, CurrencyType currency, const Color& textColor);

} // namespace PriceExtensions

} // namespace warren
