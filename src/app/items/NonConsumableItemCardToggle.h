#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "ui/Toggle.h"

namespace warren {

class ItemSkeletonGraphic;
class Label;

// The card that shows one rabbit or ring: its figure, number and stars. Made from the template "item_card".
class NonConsumableItemCardToggle final : public Component {
public:
    // With a `ringPreviewGroup`, pressing the card of a ring shows the ring on the player's own rabbit.
    void Configure(const InventoryItem& inventoryItem, ToggleGroup* ringPreviewGroup = nullptr);
    void Configure(const ItemInfo& item, ToggleGroup* ringPreviewGroup = nullptr) {
        Configure(InventoryItem(item), ringPreviewGroup);
    }

    // Shows a term across the lower edge, or nothing if it is empty.
    void SetBanner(std::string_view term) const;

    // Plays an animation for a new item.
    void Celebrate() const;

    // With `useAlpha`, a card that can't be chosen is drawn pale.
    void UpdateAlpha(bool useAlpha);

    ItemSkeletonGraphic& Figure() const { return *_figure; }
    Toggle& GetToggle() const { return *_toggle; }

    void OnCreate() override;
    void OnEnable() override;

private:
    void ShowRarity(Rarity rarity) const;
    void ShowNumber();
    void SetRingPreview(ToggleGroup* group);
    void OnRingPreviewToggled(bool isOn) const;

    Toggle* _toggle = nullptr;
    ItemSkeletonGraphic* _figure = nullptr;
    Label* _number = nullptr;
    Label* _stars = nullptr;
    Label* _banner = nullptr;
    ItemInfo _item;
    RoutineHandle _flashing;
    Subscription _preview;
    uint32_t _request = 0; // number of the latest request; responses to earlier ones are ignored
};

} // namespace warren
