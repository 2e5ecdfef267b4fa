#include "backend/records/UserQuest.h"
#include "server/Content.h"
#include "server/Encounters.h"
#include "server/Items.h"
#include "server/LevelUps.h"
#include "server/Players.h"
#include "server/Quests.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <random>
#include <utility>

namespace warren {

namespace {

// Adds the first unclaimed level-up reward to the response.
GetUserQuestsResponse WithLevelUp(const Call& call, GetUserQuestsResponse quests) {
    if (std::vector<LevelUpInfo> waiting = LevelUps::Waiting(call); !waiting.empty())
        quests.levelUpInfo = std::move(waiting.front());
    return quests;
}

GetUserQuestsResponse GetUserQuests(Call& call) {
    return WithLevelUp(call, Quests::OfPlayer(call));
}

// Gives the player a random item from the quest pool. The item gets the quest's id, so that a retried request can find
// it.
std::vector<InventoryRewards::Reward> GiveItems(const Call& call, Player& player, const UserQuest& quest) {
    std::vector<Item> all = Items::InPool(call, ItemPool::DailyChallenge);
    std::erase_if(all, [&quest](const Item& item) { return item.itemClass != quest.reward.itemClass; });
    if (all.empty())
        throw Refusal{400, "Errors/SOLD_OUT", RequestError::Code::SoldOut};
    std::random_device chance;
    InventoryItem copy = Items::Make(call, all[std::uniform_int_distribution<size_t>(0, all.size() - 1)(chance)]);
    copy.id = quest.id;
    Items::HandOver(call, player.user.id, copy);
    Items::UpdatePlayer(call, player);
    return {{.inventoryItem = copy, .itemInfo = copy.GetItemInfo()}};
}

// Only records that the player has won a theme or game mode, because the game can't use these rewards.
void Keep(const Call& call, const UserQuest& quest) {
    const UserQuest::Reward::Metadata about = quest.reward.metadata.value_or(UserQuest::Reward::Metadata());
    InventoryItem kept;
    kept.id = quest.id;
    kept.itemClass = quest.reward.itemClass;
    kept.initialUses = quest.reward.quantity;
    kept.sourceInfo.emplace().skinName =
        kept.itemClass == ItemClass::Theme ? std::string(ThemeExtensions::ToAssetName(about.theme)) : about.gameMode;
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", kept.id, call.userId, ToJson(kept));
}

void Pay(const Call& call, Player& player, const UserQuest& quest, ClaimItemResponse& response) {
    const UserQuest::Reward& reward = quest.reward;
    if (reward.itemClass == ItemClass::Encounter)
        response.encounter = Encounters::Begin(call, player);
    else if (ItemClass::IsItemItemClass(reward.itemClass))
        response.eggRewards = GiveItems(call, player, quest);
    else if (reward.itemClass == ItemClass::Theme || reward.itemClass == ItemClass::GameMode)
        Keep(call, quest);
    else
        Players::Give(player, reward.itemClass, reward.quantity);
}

// Adds to the response what the player got when the quest's reward was claimed before.
void AddEarlierReward(const Call& call, const Player& player, const UserQuest& quest, ClaimItemResponse& response) {
    if (quest.reward.itemClass == ItemClass::Encounter)
        response.encounter = Encounters::Last(call, player);
    Rows item = call.data.Select("SELECT 1 FROM inventoryItems WHERE id = ?", quest.id);
    if (item.Next()) {
        const InventoryItem copy = Items::Find(call, quest.id);
        response.eggRewards = {{.inventoryItem = copy, .itemInfo = copy.GetItemInfo()}};
    }
}

// Gives the reward once. If the client retries the request, returns the same reward again.
ClaimUserQuestRewardResponse ClaimUserQuestReward(Call& call, const ClaimUserQuestRewardRequest& request) {
    GetUserQuestsResponse quests = Quests::OfPlayer(call);
    const auto quest = std::ranges::find(quests.userQuests, request.userQuestId, &UserQuest::id);
    if (quest == quests.userQuests.end() ||
        (quest->state != UserQuest::State::Completed && quest->state != UserQuest::State::Claimed))
        throw Refusal{400, "Errors/NOT_ALLOWED"};

    Player player = Players::LoadCaller(call);
    ClaimUserQuestRewardResponse response;
    if (quest->state == UserQuest::State::Completed) {
        Pay(call, player, *quest, response);
        Players::Save(call, player);
        quest->state = UserQuest::State::Claimed;
        Quests::Save(call, *quest);
    } else {
        AddEarlierReward(call, player, *quest, response);
    }
    response.inventory = player.data.inventory;
    response.itemsCount = player.data.itemsCount;
    static_cast<GetUserQuestsResponse&>(response) = WithLevelUp(call, std::move(quests));
    return response;
}

} // namespace

void AddQuestCalls(Router& router) {
    router.Add("GET /userQuests", Access::Player, GetUserQuests);
    router.Add("POST /userQuests/claimReward", Access::Player, ClaimUserQuestReward);
}

} // namespace warren
