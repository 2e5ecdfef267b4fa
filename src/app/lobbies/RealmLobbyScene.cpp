#include "app/lobbies/RealmLobbyScene.h"

#include "app/lobbies/LinkedLevelPackComponent.h"
#include "backend/kingdom/KingdomContext.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalWallComponent.h"

namespace warren {

void RealmLobbyScene::OnCreate() {
    LobbyScene::OnCreate();
    KingdomContext& context = KingdomContext::Instance();
    _realmId = context.RealmId();
    if (context.lastRealmIdUnlockedThisSession == _realmId)
        context.lastRealmIdUnlockedThisSession.clear();
}

void RealmLobbyScene::ProcessPortals() {
    if (const RealmIndex* realm = KingdomContext::Instance().realmIndexById.Find(_realmId)) {
        for (const std::string& packId : realm->levelPacks)
            ProcessLevelPack(packId);
    }
}

void RealmLobbyScene::ProcessLevelPack(const std::string& packId) {
    LevelEnvironment& environment = Manager().Environment();
    LevelEntity* wall = environment.EntityWithObjectId(LinkedLevelPackComponent::GetTileObjectIdForLevelPackId(packId));
    if (!wall)
        return;
    const auto progress = KingdomContext::Instance().GetLevelPackProgress(packId);
    if (auto* gems = View().FindView(*wall)->Owner().GetComponent<PortalGemsComponent>())
        gems->Play(0, ProgressStateExtensions::PortalGemStartAnimationName(progress->progressState));

    const std::string rewardId = GetLevelPackRewardTileObjectId(packId);
    if (progress->HasClaimableReward() && !environment.EntityWithObjectId(rewardId)) {
        constexpr Coordinate InFront{0, -2};
        environment.AddLevelEntity("reward", wall->tileObject->startCoordinate + InFront,
                                   [&rewardId](TileObject& reward) { reward.id = rewardId; });
    }
    static_cast<PortalWallComponent*>(wall->portalComponent)->OpenPortal();
}

} // namespace warren
