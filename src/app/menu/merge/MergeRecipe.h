#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"

#include <cstddef>
#include <vector>

namespace warren {

class Element;

// What goes into a merge and what comes out, at a glance: a place for each item, and the present that they hop into.
class MergeRecipe final : public Component {
public:
    // The first places are filled with what the player has chosen. Who has too few sees how many are ticked off.
    void Show(size_t placeCount, const std::vector<InventoryItem>& chosen, size_t foundCount = 0);

private:
    const Element& Place(size_t index);
};

} // namespace warren
