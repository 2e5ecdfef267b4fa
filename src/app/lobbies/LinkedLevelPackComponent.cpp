#include "app/lobbies/LinkedLevelPackComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/records/UserAppSession.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "shell/App.h"
#include "shell/LevelWays.h"
#include "shell/Toast.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>

namespace warren {

namespace {

bool IsPackWon(const std::string& packId) {
    return ProgressStateExtensions::IsComplete(KingdomContext::Instance().GetLevelPackProgress(packId)->progressState);
}

} // namespace

// To the realm's first pack that isn't won.
bool LinkedLevelPackComponent::LeadsOn() const {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string packId = GetLevelPackIdFromTileObjectId(Entity().Id());
    const RealmIndex* realm = context.realmIndexById.Find(context.GetRealmIdForLevelPackId(packId));
    if (!realm)
        return false;
    const auto next = std::ranges::find_if_not(realm->levelPacks, IsPackWon);
    return next != realm->levelPacks.end() && *next == packId;
}

bool LinkedLevelPackComponent::IsDone() const {
    return IsPackWon(GetLevelPackIdFromTileObjectId(Entity().Id()));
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
    const auto result = co_await AppOf(*this).Ways().PlayKingdomLevel(levelId);
    if (result.success) {
        if (result.success->responseObject.level.id == levelId) // or he was led around what was withdrawn
            UserAppSession::AddPlayEvent("ENTERED_LEVEL_PACK_PORTAL",
                                         {{"name", context.GetNameForLevelPackId(packId)}});
        co_return;
    }
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Reject();
}

} // namespace warren
