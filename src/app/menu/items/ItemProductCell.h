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

// A rabbit or ring that the game sells: how rare it is, how many are left and for how long. Made from the template
// "product_row".
class ItemProductCell final : public CellView {
public:
    // Of what the player owns he may want another. `onExpired` is told once the offer has ended.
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
