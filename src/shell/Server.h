/*
 * Creates the clients of the backend on one scene object and offers each as a public reference.
 * Constructing a Server does all the work: the initialisers of the members run from top to bottom,
 * and each calls Add(), which puts a component on `_object`. The Server itself owns none of them,
 * so its destruction leaves them on the object, and its references are valid only as long as they
 * exist there.
 */
#pragma once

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

// All clients of the backend, as components of one object that lives as long as the program.
class Server {
    SceneObject& _object; // first: the clients are made on it
    // Each call asks the object for a component, so a client belongs in exactly one initialiser.
    // Code elsewhere should use the member instead of adding the client again.
    template<class Client> Client& Add() { return _object.AddComponent<Client>(); }

public:
    // All clients are on the object when this returns. Copying a Server would copy the references
    // and add no components, and assignment is impossible because of the reference members.
    explicit Server(SceneObject& object);

    RemoteUserManager& userManager = Add<RemoteUserManager>();
    RemoteUserDataManager& userDataManager = Add<RemoteUserDataManager>();
    RemoteUserAppDataManager& userAppDataManager = Add<RemoteUserAppDataManager>();
    RemoteUserDeviceManager& userDeviceManager = Add<RemoteUserDeviceManager>();
    RemoteUserAppSessionManager& userAppSessionManager = Add<RemoteUserAppSessionManager>();
    ZBPRemoteReferenceDataManager& referenceDataManager = Add<ZBPRemoteReferenceDataManager>();
    RemoteKingdomManager& kingdomManager = Add<RemoteKingdomManager>();
    RemoteRealmManager& realmManager = Add<RemoteRealmManager>();
    RemoteLevelPackManager& levelPackManager = Add<RemoteLevelPackManager>();
    ZBPRemoteLevelManager& levelManager = Add<ZBPRemoteLevelManager>();
    RemoteUserLevelDataManager& userLevelDataManager = Add<RemoteUserLevelDataManager>();
    // This and the next member must stay above `unsentPlays`: C++ initialises members in the order
    // of their declaration, whatever order a constructor lists, so moving them down would create
    // `unsentPlays` before the clients it sends by.
    RemoteUserLevelSessionManager& userLevelSessionManager = Add<RemoteUserLevelSessionManager>();
    RemoteUserLevelReplayManager& userLevelReplayManager = Add<RemoteUserLevelReplayManager>();
    UnsentPlays& unsentPlays = Add<UnsentPlays>(); // sends by the two before
    RemoteItemManager& itemManager = Add<RemoteItemManager>();
    ZBPRemoteInventoryManager& inventoryManager = Add<ZBPRemoteInventoryManager>();
    RemoteMarketManager& marketManager = Add<RemoteMarketManager>();
    RemotePurchaseManager& purchaseManager = Add<RemotePurchaseManager>();
    RemoteUserQuestManager& userQuestManager = Add<RemoteUserQuestManager>();
    RemoteRaffleManager& raffleManager = Add<RemoteRaffleManager>();
    RemoteEncounterManager& encounterManager = Add<RemoteEncounterManager>();
    RemoteAdImpressionManager& adImpressionManager = Add<RemoteAdImpressionManager>();
    RemoteGiftCodeManager& giftCodeManager = Add<RemoteGiftCodeManager>();
    RemoteStoreCatalogManager& storeCatalogManager = Add<RemoteStoreCatalogManager>();
    RemoteStoreProductManager& storeProductManager = Add<RemoteStoreProductManager>();
    RemoteUserFollowManager& userFollowManager = Add<RemoteUserFollowManager>();
    RemoteNotificationsManager& notificationsManager = Add<RemoteNotificationsManager>();
    RemoteNewsUpdateManager& newsUpdateManager = Add<RemoteNewsUpdateManager>();
    RemoteSearchManager& searchManager = Add<RemoteSearchManager>();
    // Created last, when all other clients are already on the object. A new client that needs
    // others during its creation has to be declared below them, and one that others need above
    // those.
    RemoteBugReportManager& bugReportManager = Add<RemoteBugReportManager>();
};

} // namespace warren
