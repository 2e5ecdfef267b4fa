#pragma once

#include "ui/ButtonExtensions.h"

#include <string_view>

namespace warren {

class Button;
class IStoreProduct;

// A button with a price, made from the template "buy_button".
namespace BuyButton {

// Whether the player has saved enough for it.
bool IsWithinReach(const IStoreProduct& product);

// To whoever hasn't: how much he still needs.
void TellWhatIsMissing(const IStoreProduct& product);

// What he can't afford yet is pale, with its price in red.
void Paint(Button& button, bool isWithinReach, std::string_view color = ButtonColor::Gold);

void Configure(Button& button, const IStoreProduct& product, bool isPurchased = false);

// For what the player sells himself: the price that others see.
void ConfigureOwn(Button& button, const IStoreProduct& product);

} // namespace BuyButton

} // namespace warren
