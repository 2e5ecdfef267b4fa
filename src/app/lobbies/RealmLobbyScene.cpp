/*
 * Fills a realm's lobby from the kingdom's progress data. OnCreate() stores the realm id on which
 * the later steps rely. ProcessPortals(), called by the base scene once the portals are linked,
 * goes through the realm's packs, shows their progress, places claimable rewards and opens the
 * portals. A reward's id leads back to its pack when the rabbit picks it up, which opens the
 * modal. Rewards are also checked against the progress whenever the menu is dismissed.
 */
#include "app/lobbies/RealmLobbyScene.h"

#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "shell/App.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "ui/Label.h"

#include <algorithm>

namespace warren {

void RealmLobbyScene::OnCreate() {
    LobbyScene::OnCreate();
    KingdomContext& context = KingdomContext::Instance();
    _realmId = context.RealmId();
    // Entering the realm uses up the note that it was unlocked; a note about another realm is
    // kept.
    if (context.lastRealmIdUnlockedThisSession == _realmId)
        context.lastRealmIdUnlockedThisSession.clear();
}

void RealmLobbyScene::ProcessPortals() {
    // If the realm isn't in the index, no portal is processed and none is opened here.
    if (const RealmIndex* realm = KingdomContext::Instance().realmIndexById.Find(_realmId)) {
        for (const std::string& packId : realm->levelPacks)
            ProcessLevelPack(packId);
    }
}

void RealmLobbyScene::ProcessLevelPack(const std::string& packId) {
    LevelEnvironment& environment = Manager().Environment();
    LevelEntity* wall = environment.EntityWithObjectId(LinkedLevelPackComponent::GetTileObjectIdForLevelPackId(packId));
    // A pack of the realm may have no portal in this lobby; it is then skipped, its reward
    // included.
    if (!wall)
        return;
    const auto progress = KingdomContext::Instance().GetLevelPackProgress(packId);
    if (auto* gems = View().FindView(*wall)->Owner().GetComponent<PortalGemsComponent>())
        gems->Play(0, ProgressStateExtensions::PortalGemStartAnimationName(progress->progressState));

    const std::string rewardId = GetLevelPackRewardTileObjectId(packId);
    // The id is unique to the pack, so looking it up keeps a second reward from being placed while
    // one is still there.
    if (progress->HasClaimableReward() && !environment.EntityWithObjectId(rewardId)) {
        // Relative to the wall: one that starts at (4, 9) gets its reward at (4, 7).
        constexpr Coordinate InFront{0, -2};
        environment.AddLevelEntity("reward", wall->tileObject->startCoordinate + InFront,
                                   [&rewardId](TileObject& reward) { reward.id = rewardId; });
    }
    // The cast isn't checked, so the entity with a pack's id must be a portal wall.
    static_cast<PortalWallComponent*>(wall->portalComponent)->OpenPortal();
}

void RealmLobbyScene::OnItemPickedUp(const LevelEntity& item) {
    LobbyScene::OnItemPickedUp(item);
    if (item.entityName != "reward")
        return;
    const std::vector<std::string>& packs = KingdomContext::Instance().realmIndexById[_realmId].levelPacks;
    // The last argument is a projection: each pack id is turned into its reward id before it is
    // compared, so "reward.caves" finds "caves". If none matches, nothing is shown.
    const auto pack = std::ranges::find(packs, item.Id(), GetLevelPackRewardTileObjectId);
    if (pack != packs.end())
        DisplayRewardFoundModal(*pack);
}

// Removes rewards that the player has claimed in the menu.
void RealmLobbyScene::OnPulloutMenuDismissed() {
    LobbyScene::OnPulloutMenuDismissed();
    KingdomContext& context = KingdomContext::Instance();
    LevelEnvironment& environment = Manager().Environment();
    for (const std::string& packId : context.realmIndexById[_realmId].levelPacks) {
        LevelEntity* reward = environment.EntityWithObjectId(GetLevelPackRewardTileObjectId(packId));
        // A reward that can still be claimed stays in the lobby.
        if (reward && !context.GetLevelPackProgress(packId)->HasClaimableReward())
            environment.RemoveEntity(*reward);
    }
}

// Lets the player open the reward. Then reloads the progress, so that the reward doesn't appear again.
void RealmLobbyScene::DisplayRewardFoundModal(const std::string& packId) {
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.HeaderText().SetTerm("Items/Pickup/REWARD");
    // The callback only starts the request and doesn't wait for its result.
    modal.Configure(KingdomContext::Instance().GetLevelPackProgress(packId)->rewards,
                    [this] { (void)AppOf(*this).Client<RemoteRealmManager>().GetRealmProgress(_realmId, this); });
    Modals().DisplayModal(modal);
}

} // namespace warren
