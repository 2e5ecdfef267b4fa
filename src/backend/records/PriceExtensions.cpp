/*
 * Turns currencies and prices into markup. The product and amount overloads of
 * ToRichTextFormattedPriceString first make a plain text, then pass it to the text overload, which
 * appends the icon and applies the colour. The icon's name comes from ToSprite by way of
 * ToSpriteText, so a new currency with an icon needs a case only there.
 */
#include "backend/records/PriceExtensions.h"

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "core/ColorExtensions.h"
#include "core/IntExtensions.h"
#include "core/StringExtensions.h"
#include "engine/text/Markup.h"

namespace warren {

std::string_view CurrencyTypeExtensions::ToItemClass(CurrencyType currency) {
    if (currency == CurrencyType::Gems)
        return ItemClass::Gem;
    return currency == CurrencyType::Gold ? ItemClass::Gold : "";
}

std::string_view CurrencyTypeExtensions::ToSprite(CurrencyType currency) {
    switch (currency) {
    case CurrencyType::Gems:
        return "ui/things/gem";
    case CurrencyType::Gold:
        return "ui/things/gold";
    case CurrencyType::Solana:
        return "ui/things/ether";
    // Currencies without an icon, such as Free, end here. ToSpriteText tests for the empty name
    // and then gives no markup.
    default:
        return "";
    }
}

std::string CurrencyTypeExtensions::ToSpriteText(CurrencyType currency) {
    const std::string_view sprite = ToSprite(currency);
    return sprite.empty() ? "" : "<sprite=" + std::string(sprite) + ">";
}

std::string CurrencyTypeExtensions::AppendCurrencySprite(std::string_view text, CurrencyType currency) {
    const std::string sprite = ToSpriteText(currency);
    // The space depends on the icon, so a text without one gets no trailing blank.
    return std::string(text) + (sprite.empty() ? "" : " ") + sprite;
}

std::string PriceExtensions::ToRichTextFormattedPriceString(std::string_view text, CurrencyType currency,
                                                            const Color& textColor) {
    return StringExtensions::Colored(CurrencyTypeExtensions::AppendCurrencySprite(text, currency),
                                     ColorExtensions::ToHexString(textColor));
}

std::string PriceExtensions::ToRichTextFormattedPriceString(const IStoreProduct& product, const Color& textColor) {
    // The text overload doesn't escape what it gets, so the display price has to be escaped here
    // before it becomes part of the markup.
    return ToRichTextFormattedPriceString(Markup::Escape(product.FormattedDisplayPrice()),
                                          product.AskingPrice().currencyType, textColor);
}

std::string PriceExtensions::ToRichTextFormattedPriceString(int64_t amount, CurrencyType currency,
                                                            const Color& textColor) {
    constexpr double UnitsPerSolana = 1e9;
    // A Solana amount of 1500000000 is divided by 1e9 and formatted from 1.5, while 1500 gems
    // become "1500".
    const std::string text = currency == CurrencyType::Solana
                                 ? IntExtensions::WithDecimals(static_cast<double>(amount) / UnitsPerSolana, 2)
                                 : std::to_string(amount);
    return ToRichTextFormattedPriceString(text, currency, textColor);
}

} // namespace warren
