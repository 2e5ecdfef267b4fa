/*
 * Turns one scene object into a registry of backend clients that is searched by type. The single
 * function runs straight down its list, creates the components and keeps none of the references.
 * Later, App::Client asks that object for a component of the wanted type and dereferences the
 * answer without a test. A client therefore has to be added here before other code asks for it.
 */
#include "shell/Clients.h"

#include "backend/ContentManagers.h"
#include "backend/StoreManagers.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/ads/RemoteAdImpressionManager.h"
#include "backend/items/RemoteEncounterManager.h"
#include "backend/items/RemoteGiftCodeManager.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/items/RemoteRaffleManager.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/UnsentPlays.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/social/RemoteBugReportManager.h"
#include "backend/social/RemoteNewsUpdateManager.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "backend/social/RemoteSearchManager.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "engine/SceneObject.h"

namespace warren {

// The order of the calls is the order of creation, so a client that needs another one has to stand
// below it. A new client needs its header above and a call here. App::Client is a template and
// compiles for a type that was never added, so a forgotten call shows up only when the game runs.
// For example, Client<RemoteItemManager>() finds the component that the matching call below
// creates.
void AddClients(SceneObject& object) {
    object.AddComponent<RemoteUserManager>();
    object.AddComponent<RemoteUserDataManager>();
    object.AddComponent<RemoteUserAppDataManager>();
    object.AddComponent<RemoteUserDeviceManager>();
    object.AddComponent<RemoteUserAppSessionManager>();
    object.AddComponent<ZBPRemoteReferenceDataManager>();
    object.AddComponent<RemoteKingdomManager>();
    object.AddComponent<RemoteRealmManager>();
    object.AddComponent<RemoteLevelPackManager>();
    object.AddComponent<ZBPRemoteLevelManager>();
    object.AddComponent<RemoteUserLevelDataManager>();
    object.AddComponent<RemoteUserLevelSessionManager>();
    object.AddComponent<RemoteUserLevelReplayManager>();
    // Sorting this list by name or topic must not move the call above the clients it depends on.
    object.AddComponent<UnsentPlays>(); // created after the two clients that it uses for sending
    object.AddComponent<RemoteItemManager>();
    object.AddComponent<ZBPRemoteInventoryManager>();
    object.AddComponent<RemoteMarketManager>();
    object.AddComponent<RemotePurchaseManager>();
    object.AddComponent<RemoteUserQuestManager>();
    object.AddComponent<RemoteRaffleManager>();
    object.AddComponent<RemoteEncounterManager>();
    object.AddComponent<RemoteAdImpressionManager>();
    object.AddComponent<RemoteGiftCodeManager>();
    object.AddComponent<RemoteStoreCatalogManager>();
    object.AddComponent<RemoteStoreProductManager>();
    object.AddComponent<RemoteRewardManager>();
    object.AddComponent<RemoteBuilderItemManager>();
    object.AddComponent<RemoteBuilderGroupManager>();
    object.AddComponent<RemoteUserFollowManager>();
    object.AddComponent<RemoteNotificationsManager>();
    object.AddComponent<RemoteNewsUpdateManager>();
    object.AddComponent<RemoteSearchManager>();
    object.AddComponent<RemoteBugReportManager>();
}

} // namespace warren
