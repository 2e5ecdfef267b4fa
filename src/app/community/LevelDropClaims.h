#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"
#include "shell/modals/SystemModals.h"

#include <optional>
#include <string_view>
#include <vector>

namespace warren {

class ZBPGameplayScene;

// Claims the gems and the present that the player has found in a level, after the level is won.
class LevelDropClaims final : public Component {
public:
    // Contents of the claimed present.
    std::vector<InventoryRewards::Reward> rewards;

    // Claims what was found in the last round, and retries until the backend responds. If the player cancels, the items
    // stay in the level.
    Routine Claim(ZBPGameplayScene& scene);

private:
    Task<std::optional<BlockingError>> ClaimGem();
    Task<std::optional<BlockingError>> ClaimReward();
    void RemoveFromLevel(std::string_view found);

    ZBPGameplayScene* _scene = nullptr;
};

} // namespace warren
