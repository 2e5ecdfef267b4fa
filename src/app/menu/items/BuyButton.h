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

// Whether the player can afford the price.
bool IsWithinReach(const Price& price);

// Tells the player how much gold or how many gems are missing.
void TellWhatIsMissing(const IStoreProduct& product);

// The text colour of a price: red if the player can't afford it.
Color InkOf(const Price& price, const ColorPalette& colors);

// A price that the player can't afford makes the button pale.
void Paint(Button& button, const Price& price, std::string_view color = ButtonColor::Gold);

void Configure(Button& button, const IStoreProduct& product, bool isPurchased = false);

// Shows the price of the player's own offer, on a button that can't be pressed.
void ConfigureOwn(Button& button, const IStoreProduct& product);

} // namespace BuyButton

} // namespace warren
