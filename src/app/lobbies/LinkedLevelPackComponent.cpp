#include "app/lobbies/LinkedLevelPackComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/records/UserAppSession.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

// Whether this portal leads to the first level pack of its realm that isn't complete.
bool LinkedLevelPackComponent::LeadsOn() const {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string packId = GetLevelPackIdFromTileObjectId(Entity().Id());
    return context.GetFirstIncompleteLevelPackIdInRealm(context.GetRealmIdForLevelPackId(packId)) == packId;
}

void LinkedLevelPackComponent::Dress() {
    if (auto* gems = Lobby().View().FindView(Entity())->Owner().GetComponent<PortalGemsComponent>())
        gems->SetCount(1);
}

void LinkedLevelPackComponent::OnPlayerEntered() {
    StartRoutine(PlayLevelPackId(GetLevelPackIdFromTileObjectId(Entity().Id())));
}

Routine LinkedLevelPackComponent::PlayLevelPackId(std::string packId) {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string levelId = context.GetFirstIncompleteLevelIdInPack(packId);
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLevel(levelId);
    if (result.success) {
        // Records the event only if this level has opened. If the level was withdrawn, a lobby opens instead.
        if (result.success->responseObject.level.id == levelId)
            UserAppSession::AddPlayEvent("ENTERED_LEVEL_PACK_PORTAL",
                                         {{"name", context.GetNameForLevelPackId(packId)}});
        co_return;
    }
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Reject();
}

} // namespace warren
