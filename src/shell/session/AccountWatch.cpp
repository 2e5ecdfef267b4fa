#include "shell/session/AccountWatch.h"

#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/session/SettingsSender.h"

#include <utility>

namespace warren {

namespace {

std::string KnownAccount() {
    ZBPUserAppData appData = ZBPUserAppData::Current();
    appData.lastActivityDeepLink.clear(); // ignores changes of this link, which is only used at the start of the game
    return ToJson(ZBPLoginResponse{User::Current(), UserData::Current(), appData, std::string(), std::string()});
}

} // namespace

void AccountWatch::Ask() {
    if (User::IsLoggedIn() && !_learning.IsRunning())
        _learning = StartRoutine(Learn());
}

void AccountWatch::Doubt() {
    _isInDoubt = true;
    Ask();
}

// Fetches the account. Repeats the request if the account was changed on this device before the response arrived.
Routine AccountWatch::Learn() {
    App& app = AppOf(*this);
    std::string known;
    bool wasInDoubt = false;
    RequestResult<ZBPLoginResponse> account;
    do {
        if (co_await app.Client<RemoteUserManager>().SettleRequests(this))
            Toast::DisplaySuccess("Store/WORKED_AFTER_ALL");
        wasInDoubt |= std::exchange(_isInDoubt, false);
        known = KnownAccount();
        account = co_await app.Client<RemoteUserManager>().GetAccount(this);
    } while (account.success && (_isInDoubt || known != KnownAccount()));
    if (!account.success) {
        _isInDoubt |= wasInDoubt;
        co_return;
    }
    app.Settings().TakeOver(account.success->responseObject);
    if (wasInDoubt || known != KnownAccount())
        onNews.Raise();
}

} // namespace warren
