#include "shell/session/SettingsSender.h"

#include "backend/JsonMerge.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/RecordJson.h"
#include "shell/App.h"

namespace warren {

namespace {

// By name; of switches only those that were turned, so that another device may have turned others.
template<class T> OrderedMap<JsonText> ChangesOf(const T& now, const T& before) {
    const std::vector<std::string_view> settings = RecordOf<T>().UpdatableNames();
    return *FromJson<OrderedMap<JsonText>>(*ChangedJson(ToJson(now, settings), ToJson(before, settings)));
}

} // namespace

SettingsSender::Settings SettingsSender::Current() {
    return {UserData::Current(), ZBPUserAppData::Current(), User::Current().language};
}

void SettingsSender::OnCreate() {
    _login = RemoteUserManager::OnLogin().Add([this](const User&) { _known = Current(); });
}

void SettingsSender::Send() {
    if (!_sending.IsRunning())
        _sending = StartRoutine(SendChanges());
}

// Another player may have logged in when an answer comes.
Routine SettingsSender::SendChanges() {
    App& app = AppOf(*this);
    for (bool hasArrived = true; hasArrived && User::IsLoggedIn();) {
        const std::string userId = User::Current().id;
        const Settings now = Current();
        Settings known = _known;
        if (const auto changes = ChangesOf(now.userData, known.userData); changes.Size() > 0) {
            hasArrived =
                (co_await app.Client<RemoteUserDataManager>().UpdateUserData(changes, this)).success.has_value();
            known.userData = now.userData;
        } else if (const auto more = ChangesOf(now.userAppData, known.userAppData); more.Size() > 0) {
            hasArrived =
                (co_await app.Client<RemoteUserAppDataManager>().UpdateUserAppData(more, this)).success.has_value();
            known.userAppData = now.userAppData;
        } else if (now.language != known.language) {
            const std::vector<std::string_view> changed = {"language"};
            hasArrived = (co_await app.Client<RemoteUserManager>().UpdateUser(User::Current(), changed, this))
                             .success.has_value();
            known.language = now.language;
        } else {
            break;
        }
        if (hasArrived && User::Current().id == userId)
            _known = known;
    }
}

} // namespace warren
