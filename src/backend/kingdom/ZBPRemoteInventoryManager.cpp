/*
 * Claims finds in a level by the id of the player's level record, and brings the inventory in
 * UserData up to date before returning the result. A failed request leaves the inventory as it
 * was.
 */
#include "backend/kingdom/ZBPRemoteInventoryManager.h"

#include "backend/records/UserData.h"

namespace warren {

Task<RequestResult<ClaimLevelDropGemResponse>>
ZBPRemoteInventoryManager::ClaimLevelDropGem(const std::string& userLevelDataId, Component* requester) {
    auto result = co_await SendRequestAsync<ClaimLevelDropGemResponse>(
        POSTRequest("/inventory/claimLevelDropGem"), ToJson(LevelDropRequest{userLevelDataId}), requester);
    if (result.success) {
        // Copied only after the response has arrived, so changes made to the inventory during the
        // wait aren't overwritten.
        Inventory inventory = UserData::Current().inventory;
        inventory.gem = result.success->responseObject.gemsRemaining;
        UserData::UpdateInventory(inventory);
    }
    co_return result;
}

Task<RequestResult<InventoryRewards>>
ZBPRemoteInventoryManager::GenerateAndClaimLevelDropReward(const std::string& userLevelDataId, Component* requester) {
    auto result =
        co_await SendRequestAsync<InventoryRewards>(POSTRequest("/inventory/v3/generateAndClaimLevelDropReward"),
                                                    ToJson(LevelDropRequest{userLevelDataId}), requester);
    // The inventory is optional in the answer and replaces the current one as a whole. The rewards
    // are taken after every success, with or without it.
    if (result.success && result.success->responseObject.inventory)
        UserData::UpdateInventory(*result.success->responseObject.inventory);
    if (result.success)
        UserData::TakeRewards(result.success->responseObject.rewards);
    co_return result;
}

} // namespace warren
