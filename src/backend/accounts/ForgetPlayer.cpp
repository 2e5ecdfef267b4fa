/*
 * Overwrites the shared in-memory records with empty values by plain assignment, and raises no
 * login or logout event itself.
 */
#include "backend/accounts/ForgetPlayer.h"

#include "backend/Credential.h"
#include "backend/HttpCache.h"
#include "backend/RequestIds.h"
#include "backend/ServerContext.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"

namespace warren {

void ForgetPlayer() {
    ServerContext::Instance() = {};
    RequestIds::Instance() = {};
    HttpCache::Instance() = {};
    // With the cache empty, the next RemoteUserManager::OnCreate loads the stored login again.
    Credential::CachedCredential().reset();
    UserDevice::Current() = {};
    User::Current() = {};
    UserData::Current() = {};
    ZBPUserAppData::Current() = {};
    UserAppSession::Current().reset();
}

} // namespace warren
