#pragma once

#include "backend/records/Inventory.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>
#include <string>

namespace warren {

class Label;
class Toggle;

// Lets the player set the price of an item for sale, in gems or gold.
class SellItemPageContent final : public PulloutPageContent {
public:
    static constexpr size_t MostGemDigits = 5;
    static constexpr size_t MostGoldDigits = 6;
    static constexpr int32_t LowestPrice = 10;

    // `item` already has a price if the player comes back from the confirmation. `onLeave` is called when the player
    // goes back, and once the item is listed.
    void Configure(const InventoryItem& item, std::function<void()> onLeave);

    void OnCreate() override;

private:
    CurrencyType Currency() const;
    void SetDigits(const std::string& digits);
    void ShowCurrency();
    void OnNumberPressed(int number);
    void OnBackspacePressed();
    void OnPreviewSellPressed();

    InventoryItem _item;
    std::function<void()> _onLeave;
    std::string _digits;
    Label* _price = nullptr;
    Toggle* _gold = nullptr;
};

} // namespace warren
