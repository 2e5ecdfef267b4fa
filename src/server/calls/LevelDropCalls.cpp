#include "backend/records/LevelDrop.h"
#include "server/LevelRecords.h"
#include "server/Router.h"
#include "server/StoredRecord.h"
#include "server/Winnings.h"
#include "server/calls/Calls.h"

#include <string>
#include <string_view>

namespace warren {

namespace {

// Refuses what isn't in the level, and who would find it in his own.
void CheckLevelHas(const Call& call, const LevelDropRequest& request, std::string_view object) {
    Rows row = call.data.Select("SELECT level FROM userLevelData WHERE id = ? AND user = ?", request.userLevelDataId,
                                call.userId);
    if (!row.Next())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    const std::string levelId = row.Text(0);
    const Level level = LevelRecords::Published(call, levelId);
    const int32_t* count = level.objectCountByName.Find(object);
    const bool isOwn = call.data.Select("SELECT 1 FROM levels WHERE id = ? AND owner = ?", levelId, call.userId).Next();
    if (level.isKingdom || isOwn || !count || *count <= 0)
        throw Refusal{400, "Errors/NOT_ALLOWED"};
}

// Remembered among what there was to claim: a client that got no answer asks again.
std::string IdOf(const LevelDropRequest& request, std::string_view object) {
    return request.userLevelDataId + "." + std::string(object);
}

void Remember(const Call& call, const std::string& id, InventoryItem item) {
    item.id = id;
    call.data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", id, call.userId, ToJson(item));
}

ClaimLevelDropGemResponse ClaimGem(Call& call, const LevelDropRequest& request) {
    CheckLevelHas(call, request, "gem");
    const std::string id = IdOf(request, "gem");
    Player player = Players::Asking(call);
    if (!call.data.Select("SELECT 1 FROM claims WHERE id = ?", id).Next()) {
        InventoryItem gem;
        gem.itemClass = ItemClass::Gem;
        gem.initialUses = 1;
        Players::Give(player, gem.itemClass, gem.initialUses);
        Players::Save(call, player);
        Remember(call, id, gem);
    }
    return {player.data.inventory.gem};
}

InventoryRewards ClaimReward(Call& call, const LevelDropRequest& request) {
    CheckLevelHas(call, request, "reward");
    const std::string id = IdOf(request, "reward");
    Player player = Players::Asking(call);
    Rows known = call.data.Select("SELECT json FROM claims WHERE id = ?", id);
    if (known.Next())
        return {player.data.inventory, {{.inventoryItem = FromStored<InventoryItem>(known.Text(0)), .itemInfo = {}}}};
    const InventoryRewards::Reward reward = Winnings::Draw(call, player);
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
