#pragma once

#include "backend/records/Inventory.h"
#include "ui/RigPicture.h"

#include <string>

namespace warren {

// Shows the count of a reward on the RigPicture of the same object, which has a skin for each number.
class RewardSkeletonGraphic final : public Component {
public:
    void Configure(const InventoryRewards::Reward& reward) const {
        auto& figure = *GetComponent<RigPicture>();
        const int32_t count = reward.inventoryItem ? reward.inventoryItem->claimableUses : 0;
        if (const RigSkin* skin = figure.Data() ? figure.Data()->FindSkin(std::to_string(count)) : nullptr)
            figure.Wear(*skin);
    }
};

} // namespace warren
