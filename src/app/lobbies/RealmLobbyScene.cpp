#include "app/lobbies/RealmLobbyScene.h"

#include "app/gameplay/PackCard.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/ways/WayOn.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "shell/App.h"
#include "shell/LevelWays.h"
#include "shell/Toast.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "ui/Canvas.h"
#include "ui/Label.h"

#include <algorithm>

namespace warren {

void RealmLobbyScene::OnCreate() {
    LobbyScene::OnCreate();
    KingdomContext& context = KingdomContext::Instance();
    _realmId = context.RealmId();
    if (context.lastRealmIdUnlockedThisSession == _realmId)
        context.lastRealmIdUnlockedThisSession.clear();
}

void RealmLobbyScene::Update() {
    LobbyScene::Update();
    if (!_nextLevel.empty() && !IsHeld() && Play().Game().Controls().actionSet.confirm.WasPressed())
        StartRoutine(PlayLevel(_nextLevel));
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

void RealmLobbyScene::OnEnvironmentSpawnComplete() {
    LobbyScene::OnEnvironmentSpawnComplete();
    if (!_nextPack && _realmId != CommunityRealmId)
        _offering = StartRoutine(OfferWayOn());
}

// Out of a realm in which all is won, too.
Routine RealmLobbyScene::OfferWayOn() {
    const std::string next = co_await WayOn::NewLevelAfter(*this, LevelId());
    if (next.empty())
        co_return;
    _nextLevel = next;
    DismissLevelName(); // the card says where he is
    _nextPack = &GetCanvas().Make<PackCard>("pack_card", &Hud());
    _nextPack->Display(next);
}

// The gate may be out of sight. The card itself takes no touch: it lies where a thumb begins to swipe.
void RealmLobbyScene::OnTap(Vector2 pixel) {
    if (!_nextLevel.empty() &&
        _nextPack->GetComponent<Element>()->RectOnCanvas().Contains(pixel * (1 / GetCanvas().PixelsPerUnit())))
        StartRoutine(PlayLevel(_nextLevel));
    else
        LobbyScene::OnTap(pixel);
}

Routine RealmLobbyScene::PlayLevel(std::string levelId) {
    const auto result = co_await AppOf(*this).Ways().PlayKingdomLevel(levelId);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

void RealmLobbyScene::OnRoundStart() {
    LobbyScene::OnRoundStart();
    _offering.Stop();
    _nextLevel.clear();
    if (_nextPack)
        _nextPack->Dismiss();
}

void RealmLobbyScene::OnItemPickedUp(const LevelEntity& item) {
    LobbyScene::OnItemPickedUp(item);
    if (item.entityName != "reward")
        return;
    const std::vector<std::string>& packs = KingdomContext::Instance().realmIndexById[_realmId].levelPacks;
    const auto pack = std::ranges::find(packs, item.Id(), GetLevelPackRewardTileObjectId);
    if (pack != packs.end())
        DisplayRewardFoundModal(*pack);
}

// What he was given in the menu lies here no longer.
void RealmLobbyScene::OnPulloutMenuDismissed() {
    LobbyScene::OnPulloutMenuDismissed();
    KingdomContext& context = KingdomContext::Instance();
    LevelEnvironment& environment = Manager().Environment();
    for (const std::string& packId : context.realmIndexById[_realmId].levelPacks) {
        LevelEntity* reward = environment.EntityWithObjectId(GetLevelPackRewardTileObjectId(packId));
        if (reward && !context.GetLevelPackProgress(packId)->HasClaimableReward())
            environment.RemoveEntity(*reward);
    }
}

// The backend gives what is in it, so that the reward is gone from then on.
void RealmLobbyScene::DisplayRewardFoundModal(const std::string& packId) {
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.HeaderText().SetTerm("Items/Pickup/REWARD");
    modal.Configure(KingdomContext::Instance().GetLevelPackProgress(packId)->rewards,
                    [this] { (void)AppOf(*this).Client<RemoteRealmManager>().GetRealmProgress(_realmId, this); });
    Modals().DisplayModal(modal);
}

} // namespace warren
