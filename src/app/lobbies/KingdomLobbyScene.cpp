/*
 * Opens the portals of the realms in the kingdom index, and sets their gems by the player's
 * progress. Without a login it returns before it touches a wall. A realm finds its wall through
 * the object id that LinkedRealmComponent builds, and is skipped if this level has no such object.
 */
#include "app/lobbies/KingdomLobbyScene.h"

#include "app/lobbies/LinkedRealmComponent.h"
#include "backend/kingdom/KingdomContext.h"
#include "engine/text/Terms.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/PortalWallComponent.h"
#include "ui/Canvas.h"

namespace warren {

// The same name as on the portals that lead here.
std::string KingdomLobbyScene::NameByAuthor() const {
    return MediaOf(GetCanvas()).terms.Get("KINGDOM");
}

void KingdomLobbyScene::ProcessPortals() {
    if (!User::IsLoggedIn())
        return;
    const KingdomContext& context = KingdomContext::Instance();
    for (const std::string& realmId : context.kingdomIndex.realms) {
        LevelEntity* wall =
            Manager().Environment().EntityWithObjectId(LinkedRealmComponent::GetTileObjectIdForRealmId(realmId));
        if (!wall)
            continue;
        const std::vector<ProgressState> packs = context.GetRealmProgress(realmId)->levelPacksProgress;
        auto* gems = View().FindView(*wall)->Owner().GetComponent<PortalGemsComponent>();
        // Gem i shows level pack i. If the portal has no gems the loop ends at once, and the wall
        // still opens.
        for (size_t i = 0; gems && i < packs.size(); ++i)
            gems->Play(i, ProgressStateExtensions::PortalGemStartAnimationName(packs[i]));
        static_cast<PortalWallComponent*>(wall->portalComponent)->OpenPortal();
    }
}

} // namespace warren
