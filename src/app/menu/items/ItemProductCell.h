#pragma once

#include "backend/records/StoreProduct.h"
#include "engine/Routine.h"
#include "ui/ScrollList.h"

#include <functional>
#include <memory>

namespace warren {

class Button;
class Label;
class NonConsumableItemCardToggle;
class Shop;
class ToggleGroup;

// A rabbit or ring that the game sells, with its rarity, its remaining supply and the time that is left. Made from the
// template "product_row".
class ItemProductCell final : public CellView {
public:
    // If the player already owns the item, the button offers to equip it or to buy another one. `onExpired` is called
    // when the offer ends.
    void Configure(const StoreProductWithClassProduct& product, Shop& shop, ToggleGroup* previews, bool isOwned,
                   std::function<void(const StoreProduct&)> onExpired);

    void OnCreate() override;
    void OnEnable() override { ShowDetails(); }

private:
    void ShowDetails();
    void SetRemainingAmount(Label& text) const;
    Routine RefreshExpirationTimeTextRoutine();
    Routine UpdateSecondaryTextRoutine();

    NonConsumableItemCardToggle* _card = nullptr;
    Label* _name = nullptr;
    Label* _secondary = nullptr;
    Label* _tertiary = nullptr;
    Button* _buy = nullptr;

    StoreProductWithClassProduct _product;
    std::function<void(const StoreProduct&)> _onExpired;
    RoutineHandle _countDown;
    RoutineHandle _alternation;
};

} // namespace warren
