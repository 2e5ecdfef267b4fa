#pragma once

#include "backend/records/Inventory.h"
#include "engine/Component.h"
#include "shell/modals/SystemModals.h"

#include <optional>
#include <string_view>
#include <vector>

namespace warren {

class ZBPGameplayScene;

// The gems and the present that lay in a level belong to whoever has won it.
class LevelDropClaims final : public Component {
public:
    // What was in the present, once it is claimed.
    std::vector<InventoryRewards::Reward> rewards;

    // Whatever was found in the round that has ended. Goes on until the backend has given it; for whoever doesn't want
    // to wait it still lies in the level.
    Routine Claim(ZBPGameplayScene& scene);

private:
    Task<std::optional<BlockingError>> ClaimGem();
    Task<std::optional<BlockingError>> ClaimReward();
    void TakeOutOfLevel(std::string_view found);

    ZBPGameplayScene* _scene = nullptr;
};

} // namespace warren
