#pragma once

#include "backend/records/Inventory.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>
#include <string>

namespace warren {

class Label;
class Toggle;

// Where the player sets the price of what he sells, in gems or gold.
class SellItemPageContent final : public PulloutPageContent {
public:
    static constexpr size_t MostGemDigits = 5;
    static constexpr size_t MostGoldDigits = 6;
    static constexpr int32_t LowestPrice = 10;

    // Coming back from the confirmation, the item already has its price. `onLeave` is also called once it is listed.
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
