#include "server/RandomRewards.h"

#include "backend/records/Reward.h"
#include "core/FloatExtensions.h"
#include "server/Content.h"
#include "server/Items.h"
#include "server/Secrets.h"

#include <random>
#include <vector>

namespace warren::RandomRewards {

namespace {

constexpr float WeightOfItem = 1;

std::vector<Reward> Drawable(Database& data) {
    std::vector<Reward> rewards;
    for (const auto& [id, reward] : Content::All<Reward>(data, ContentKind::Reward)) {
        if (reward.dropWeight > 0 && reward.uses > 0)
            rewards.push_back(reward);
    }
    return rewards;
}

// The reward for a player who has found a present after administrators have unpublished all rewards.
Reward FallbackReward() {
    Reward reward;
    reward.itemClass = ItemClass::Gold;
    reward.uses = 25;
    return reward;
}

InventoryRewards::Reward Give(Player& player, const Reward& reward) {
    Players::Give(player, reward.itemClass, reward.uses);
    InventoryItem item;
    item.id = Secrets::NewId();
    item.user = player.user.id;
    item.itemClass = reward.itemClass;
    item.initialUses = reward.uses;
    return {.inventoryItem = item, .itemInfo = {}};
}

InventoryRewards::Reward Give(const Call& call, Player& player, const Item& item) {
    const InventoryItem copy = Items::Issue(call, player.user.id, item);
    Items::UpdatePlayer(call, player);
    return {.inventoryItem = copy, .itemInfo = copy.GetItemInfo()};
}

} // namespace

bool IsAnything(const Call& call) {
    return !Drawable(call.data).empty() || !Items::InPool(call, ItemPool::Egg).empty();
}

InventoryRewards::Reward Draw(const Call& call, Player& player) {
    const std::vector<Reward> rewards = Drawable(call.data);
    const std::vector<Item> items = Items::InPool(call, ItemPool::Egg);
    if (rewards.empty() && items.empty())
        return Give(player, FallbackReward());
    std::vector<double> weights;
    for (const Reward& reward : rewards)
        weights.push_back(reward.dropWeight);
    weights.resize(rewards.size() + items.size(), WeightOfItem);
    std::random_device chance;
    const size_t drawn = std::discrete_distribution<size_t>(weights.begin(), weights.end())(chance);
    return drawn < rewards.size() ? Give(player, rewards[drawn]) : Give(call, player, items[drawn - rewards.size()]);
}

float DropRate(const Call& call, std::string_view rewardId) {
    float own = 0;
    float all = WeightOfItem * static_cast<float>(Items::InPool(call, ItemPool::Egg).size());
    for (const Reward& reward : Drawable(call.data)) {
        const auto weight = static_cast<float>(reward.dropWeight);
        all += weight;
        if (reward.id == rewardId)
            own = weight;
    }
    return own > 0 ? FloatExtensions::Round(100 * own / all, 1) : 0;
}

} // namespace warren::RandomRewards
