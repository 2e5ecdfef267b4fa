#pragma once

#include "backend/records/Market.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>

namespace warren {

class ItemGrid;

// Lets the player choose the rabbit for a ring, with a preview.
class AttachRingPageContent final : public PulloutPageContent {
public:
    // `back` returns to where the ring was chosen.
    void Configure(const InventoryItem& ring, std::function<void()> back);

    void OnCreate() override;
    void OnStart() override;

private:
    void OnItemSelected(const InventoryItem& rabbit);
    Routine EquipRing(InventoryItem rabbit);
    void OnRingEquipped(InventoryItem rabbit) const;

    InventoryItem _ring;
    std::function<void()> _back;
    ItemGrid* _grid = nullptr;
};

} // namespace warren
