#pragma once

#include "engine/Color.h"
#include "level/Price.h"
#include "ui/ButtonExtensions.h"

#include <string_view>

namespace warren {

class Button;
class ColorPalette;
class IStoreProduct;

// A button with a price, made from the template "buy_button".
namespace BuyButton {

// Whether the player has saved enough for it.
bool IsWithinReach(const Price& price);

// To whoever hasn't: how much he still needs.
void TellWhatIsMissing(const IStoreProduct& product);

// Of a price, wherever it is written: red for what he can't afford yet.
Color InkOf(const Price& price, const ColorPalette& colors);

// Whose price is red, the button is pale.
void Paint(Button& button, const Price& price, std::string_view color = ButtonColor::Gold);

void Configure(Button& button, const IStoreProduct& product, bool isPurchased = false);

// For what the player sells himself: the price that others see.
void ConfigureOwn(Button& button, const IStoreProduct& product);

} // namespace BuyButton

} // namespace warren
