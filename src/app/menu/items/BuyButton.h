#pragma once

namespace warren {

class Button;
class IStoreProduct;

// A button with a price, made from the template "buy_button".
namespace BuyButton {

void Configure(Button& button, const IStoreProduct& product, bool isPurchased = false);

} // namespace BuyButton

} // namespace warren
