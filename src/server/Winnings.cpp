#include "server/Winnings.h"

#include "backend/records/Reward.h"
#include "server/Content.h"
#include "server/Secrets.h"

#include <random>
#include <vector>

namespace warren::Winnings {

InventoryRewards::Reward Draw(const Call& call, Player& player) {
    std::vector<Reward> rewards;
    std::vector<double> weights;
    for (const auto& [id, reward] : Content::All<Reward>(call.data, ContentKind::Reward)) {
        if (reward.dropWeight <= 0 || reward.uses <= 0)
            continue;
        rewards.push_back(reward);
        weights.push_back(reward.dropWeight);
    }
    if (rewards.empty())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    std::random_device chance;
    const Reward& drawn = rewards[std::discrete_distribution<size_t>(weights.begin(), weights.end())(chance)];
    Players::Give(player, drawn.itemClass, drawn.uses);

    InventoryItem item;
    item.id = Secrets::NewId();
    item.user = player.user.id;
    item.itemClass = drawn.itemClass;
    item.initialUses = drawn.uses;
    return {.inventoryItem = item, .itemInfo = {}};
}

} // namespace warren::Winnings
