#include "server/Winnings.h"

#include "backend/records/Reward.h"
#include "core/FloatExtensions.h"
#include "server/Content.h"
#include "server/Secrets.h"

#include <random>
#include <vector>

namespace warren::Winnings {

namespace {

std::vector<Reward> Drawable(Database& data) {
    std::vector<Reward> rewards;
    for (const auto& [id, reward] : Content::All<Reward>(data, ContentKind::Reward)) {
        if (reward.dropWeight > 0 && reward.uses > 0)
            rewards.push_back(reward);
    }
    return rewards;
}

} // namespace

InventoryRewards::Reward Draw(const Call& call, Player& player) {
    const std::vector<Reward> rewards = Drawable(call.data);
    if (rewards.empty())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    std::vector<double> weights;
    for (const Reward& reward : rewards)
        weights.push_back(reward.dropWeight);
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

float DropRate(Database& data, std::string_view rewardId) {
    float own = 0;
    float all = 0;
    for (const Reward& reward : Drawable(data)) {
        const auto weight = static_cast<float>(reward.dropWeight);
        all += weight;
        if (reward.id == rewardId)
            own = weight;
    }
    return own > 0 ? FloatExtensions::Round(100 * own / all, 1) : 0;
}

} // namespace warren::Winnings
