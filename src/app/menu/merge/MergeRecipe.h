#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"

#include <cstddef>
#include <vector>

namespace warren {

class Element;

// Shows what a merge needs: a place for each item, and the present that they hop into.
class MergeRecipe final : public Component {
public:
    // Fills the first places with the chosen items. If the player owns too few, ticks off `foundCount` places instead.
    void Show(size_t placeCount, const std::vector<InventoryItem>& chosen, size_t foundCount = 0);

private:
    const Element& Place(size_t index);
};

} // namespace warren
