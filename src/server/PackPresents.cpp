#include "server/PackPresents.h"

#include "backend/records/Notification.h"
#include "engine/OrderedMap.h"
#include "engine/Record.h"
#include "server/Content.h"
#include "server/Items.h"
#include "server/Published.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string_view>
#include <utility>

namespace warren {

namespace {

struct PackPresent {
    OrderedMap<int32_t> counted; // gold, gems and the like, by class
    std::string item;            // a rabbit or ring; empty for none
};

} // namespace

template<> Record<PackPresent> Describe() {
    return {
        {"counted", &PackPresent::counted},
        {"item", &PackPresent::item},
    };
}

namespace PackPresents {

namespace {

constexpr std::string_view Usual = "usual"; // the present of packs that have none of their own

InventoryRewards::Reward ToReward(const std::string& json) {
    const auto reward = FromStored<SalesItem>(json);
    return {.inventoryItem = reward, .itemInfo = reward.itemInfo};
}

std::vector<InventoryRewards::Reward> Laid(const Call& call, const std::string& packId) {
    std::vector<InventoryRewards::Reward> rewards;
    Rows rows = call.data.Select("SELECT json FROM claims WHERE user = ? AND instr(id, ?) = 1 ORDER BY number",
                                 call.userId, IdOf(call.userId, packId));
    while (rows.Next())
        rewards.push_back(ToReward(rows.Text(0)));
    return rewards;
}

void Put(const Call& call, const std::string& packId, SalesItem reward, int32_t quantity) {
    reward.id = IdOf(call.userId, packId) + reward.itemClass;
    reward.user = call.userId;
    reward.initialUses = reward.claimableUses = quantity;
    if (ItemClass::IsItemItemClass(reward.itemClass))
        reward.itemInfo = reward.GetItemInfo();
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", reward.id, reward.user, ToJson(reward));
}

PackPresent Of(Database& data, const std::string& packId) {
    std::optional<PackPresent> present = Content::Find<PackPresent>(data, ContentKind::PackPresent, packId);
    if (!present)
        present = Content::Find<PackPresent>(data, ContentKind::PackPresent, Usual);
    return present.value_or(PackPresent());
}

void Lay(const Call& call, const std::string& packId) {
    const PackPresent present = Of(call.data, packId);
    for (const auto& [itemClass, quantity] : present.counted) {
        SalesItem reward;
        reward.itemClass = itemClass;
        Put(call, packId, std::move(reward), quantity);
    }
    const auto item = Content::Find<Item>(call.data, ContentKind::Item, present.item);
    if (!item || Items::RemainingSupply(call.data, *item) == 0)
        return; // the present has no item, or the item was withdrawn or is sold out
    SalesItem reward;
    static_cast<InventoryItem&>(reward) = Items::Make(call, *item);
    Put(call, packId, std::move(reward), 1);
}

} // namespace

std::string IdOf(const std::string& userId, const std::string& packId) {
    return userId + "." + packId + ".";
}

std::vector<InventoryRewards::Reward> Find(const Call& call, const std::string& packId) {
    std::vector<InventoryRewards::Reward> rewards = Laid(call, packId);
    if (!rewards.empty())
        return rewards;
    Lay(call, packId);
    return Laid(call, packId);
}

void LayAfterLast(const Call& call, const std::string& levelId) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    const LevelPackIndex* pack = campaign->PackOf(levelId);
    const auto isDone = [&call](const std::string& id) {
        return call.data
            .Select("SELECT 1 FROM userLevelData WHERE user = ? AND level = ? AND "
                    "coalesce(json ->> 'wonAt', json ->> 'skippedAt') IS NOT NULL",
                    call.userId, id)
            .Next();
    };
    if (pack && std::ranges::all_of(pack->levels, isDone))
        Find(call, pack->id);
}

std::vector<InventoryRewards> OfGonePacks(const Call& call) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    OrderedMap<InventoryRewards> presentByPack;
    const std::string own = call.userId + ".";
    // Leaves out the presents of player levels, which have similar ids.
    Rows rows = call.data.Select("SELECT id, json FROM claims WHERE user = ? AND instr(id, ?) = 1 AND "
                                 "json ->> 'claimableUses' > 0 AND json ->> 'levelReached' IS NULL ORDER BY number",
                                 call.userId, own);
    while (rows.Next()) {
        const std::string id = rows.Text(0);
        const std::string pack = id.substr(own.size(), id.rfind('.') - own.size());
        if (!campaign->HasPack(pack))
            presentByPack[pack].rewards.push_back(ToReward(rows.Text(1)));
    }
    std::vector<InventoryRewards> presents;
    for (auto& [pack, present] : presentByPack)
        presents.push_back(std::move(present));
    return presents;
}

std::optional<ItemInfo> Promised(Database& data, const std::string& packId) {
    return Content::Find<Item>(data, ContentKind::Item, Of(data, packId).item);
}

} // namespace PackPresents

} // namespace warren
