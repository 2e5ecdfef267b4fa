#pragma once

#include <string>

namespace warren {

class Button;
class IStoreProduct;

// A button with a price, made from the template "buy_button".
namespace BuyButton {

// Whether the player has saved enough for it.
bool IsWithinReach(const IStoreProduct& product);

// "150", or "120/150" for who has 120.
std::string PriceText(const IStoreProduct& product);

// What he can't afford yet shows how far he is.
void Configure(Button& button, const IStoreProduct& product, bool isPurchased = false);

// For what the player sells himself: the price that others see.
void ConfigureOwn(Button& button, const IStoreProduct& product);

} // namespace BuyButton

} // namespace warren
