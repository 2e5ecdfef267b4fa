#include "app/community/LevelDropClaims.h"

#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "level/LevelDefinition.h"
#include "shell/App.h"

#include <utility>

namespace warren {

Routine LevelDropClaims::Claim(ZBPGameplayScene& scene) {
    _scene = &scene;
    rewards.clear();
    if (!scene.LevelData().userLevelData || !scene.Manager().gameState) // an unplayable level has nothing to claim
        co_return;
    const bool hasGem = !scene.Manager().gameState->gemIndexesFound.empty();
    if (hasGem && !scene.GetLevel()->isKingdom) { // the gem of a kingdom level is sent with the level data instead
        co_await scene.UntilItWorks([this] { return ClaimGem(); });
        RemoveFromLevel("gem");
    }
    if (!scene.Manager().gameState->rewardIdFound.empty()) {
        co_await scene.UntilItWorks([this] { return ClaimReward(); });
        RemoveFromLevel("reward");
    }
}

// If the backend refuses, there is no gem to claim, and the player goes on.
Task<std::optional<BlockingError>> LevelDropClaims::ClaimGem() {
    const auto response = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().ClaimLevelDropGem(
        _scene->LevelData().userLevelData->id, this);
    if (response.failure && !response.failure->IsRefusal())
        co_return BlockingError::Of(response.failure);
    co_return std::nullopt;
}

Task<std::optional<BlockingError>> LevelDropClaims::ClaimReward() {
    auto response = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().GenerateAndClaimLevelDropReward(
        _scene->LevelData().userLevelData->id, this);
    if (response.failure && !response.failure->IsRefusal())
        co_return BlockingError::Of(response.failure);
    if (response.success)
        rewards = std::move(response.success->responseObject.rewards);
    co_return std::nullopt;
}

// Removes a claimed item from the level. Otherwise it would return in the next round.
void LevelDropClaims::RemoveFromLevel(std::string_view found) {
    LevelDefinition& level = _scene->Manager().Environment().Definition();
    const auto [object, container] = level.TileObjectWithName(found);
    if (container)
        level.SetContainedObject(container, {});
    else if (object)
        level.Remove(*object);
}

} // namespace warren
