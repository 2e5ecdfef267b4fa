#include "backend/records/LevelDrop.h"
#include "server/LevelDrops.h"
#include "server/LevelRecords.h"
#include "server/Plays.h"
#include "server/Quests.h"
#include "server/RandomRewards.h"
#include "server/Router.h"
#include "server/StoredRecord.h"
#include "server/calls/Calls.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

namespace {

// Throws unless the player has won another player's level that contained this object.
void CheckHasFound(const Call& call, const LevelDropRequest& request, std::string_view object) {
    Rows row = call.data.Select("SELECT mine.json, level.id, level.owner IS mine.user FROM userLevelData mine "
                                "JOIN levels level ON level.id = mine.level WHERE mine.id = ? AND mine.user = ?",
                                request.userLevelDataId, call.userId);
    if (!row.Next())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    const auto record = FromStored<UserLevelData>(row.Text(0));
    const Level level = LevelRecords::ListedPlayed(call, row.Text(1));
    const bool isOwn = row.Integer(2) != 0;
    const int32_t* count = level.objectCountByName.Find(object);
    const bool wasThere = (count && *count > 0) || (object == "reward" && LevelDrops::HasLain(level, record));
    const bool isCountedElsewhere = level.isKingdom && object == "gem"; // UpdateUserLevelData() counts kingdom gems
    if (isCountedElsewhere || isOwn || record.wonAt.empty() || !wasThere)
        throw Refusal{400, "Errors/NOT_ALLOWED"};
}

// Returns the reward if it was already claimed, for clients that retry the request. The claims table remembers it.
std::optional<InventoryItem> Taken(const Call& call, const std::string& id) {
    Rows known = call.data.Select("SELECT json FROM claims WHERE id = ? AND user = ?", id, call.userId);
    return known.Next() ? std::optional(FromStored<InventoryItem>(known.Text(0))) : std::nullopt;
}

void Remember(const Call& call, const std::string& id, const InventoryItem& item) {
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", id, call.userId, ToJson(item));
}

ClaimLevelDropGemResponse ClaimGem(Call& call, const LevelDropRequest& request) {
    const std::string id = LevelDrops::ClaimId(request.userLevelDataId, "gem");
    if (!Taken(call, id))
        CheckHasFound(call, request, "gem");
    Player player = Players::LoadCaller(call);
    if (!Taken(call, id)) { // checks again, because a repeated request may have given the gem
        InventoryItem gem;
        gem.itemClass = ItemClass::Gem;
        gem.initialUses = 1;
        Players::Give(player, gem.itemClass, gem.initialUses);
        Players::Save(call, player);
        Remember(call, id, gem);
        Quests::Count(call, {.gems = gem.initialUses});
    }
    return {player.data.inventory.gem};
}

InventoryRewards ClaimReward(Call& call, const LevelDropRequest& request) {
    const std::string id = LevelDrops::ClaimId(request.userLevelDataId, "reward");
    if (!Taken(call, id))
        CheckHasFound(call, request, "reward");
    Player player = Players::LoadCaller(call);
    if (const auto known = Taken(call, id)) {
        InventoryRewards::Reward reward{.inventoryItem = *known, .itemInfo = {}};
        if (known->sourceInfo) // set only for rabbits and rings
            reward.itemInfo = known->GetItemInfo();
        return {player.data.inventory, {reward}};
    }
    if (!Plays::HasPresents(player))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Plays::TakePresent(player);
    const InventoryRewards::Reward reward = RandomRewards::Draw(call, player);
    Players::Save(call, player);
    Remember(call, id, *reward.inventoryItem);
    return {player.data.inventory, {reward}};
}

} // namespace

void AddLevelDropCalls(Router& router) {
    router.Add("POST /inventory/claimLevelDropGem", Access::Player, ClaimGem);
    router.Add("POST /inventory/v3/generateAndClaimLevelDropReward", Access::Player, ClaimReward);
}

} // namespace warren
