#include "shell/session/SettingsSender.h"

#include "backend/accounts/RemoteUserManager.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/RecordJson.h"
#include "shell/App.h"

namespace warren {

namespace {

using Changes = OrderedMap<JsonText>;

void AddChange(Changes& changes, std::string_view name, bool now, bool before) {
    if (now != before)
        changes[name].text = now ? "true" : "false";
}

void AddChange(Changes& changes, std::string_view name, const OrderedMap<bool>& now, const OrderedMap<bool>& before) {
    OrderedMap<bool> changed;
    for (const auto& [type, isEnabled] : now) {
        if (const bool* known = before.Find(type); !known || *known != isEnabled)
            changed[type] = isEnabled;
    }
    if (changed.Size() > 0)
        changes[name].text = ToJson(changed);
}

Changes ChangesOf(const UserData& now, const UserData& before) {
    Changes changes;
    AddChange(changes, "batterySaveEnabled", now.batterySaveEnabled, before.batterySaveEnabled);
    AddChange(changes, "screenShakeEnabled", now.screenShakeEnabled, before.screenShakeEnabled);
    AddChange(changes, "notificationsEnabledByType", now.notificationsEnabledByType, before.notificationsEnabledByType);
    return changes;
}

Changes ChangesOf(const ZBPUserAppData& now, const ZBPUserAppData& before) {
    Changes changes;
    AddChange(changes, "spectateEnabled", now.spectateEnabled, before.spectateEnabled);
    AddChange(changes, "notificationsEnabledByType", now.notificationsEnabledByType, before.notificationsEnabledByType);
    return changes;
}

} // namespace

SettingsSender::Settings SettingsSender::Current() {
    return {UserData::Current(), ZBPUserAppData::Current(), User::Current().language};
}

void SettingsSender::OnCreate() {
    _login = RemoteUserManager::OnLogin().Add([this](const User&) { _known = Current(); });
}

void SettingsSender::Send() {
    if (!_isSending)
        StartRoutine(SendChanges());
}

// Another player may have logged in when an answer comes.
Routine SettingsSender::SendChanges() {
    App& app = *App::Instance();
    _isSending = true;
    for (bool hasArrived = true; hasArrived && User::IsLoggedIn();) {
        const std::string userId = User::Current().id;
        const Settings now = Current();
        Settings known = _known;
        if (const Changes changes = ChangesOf(now.userData, known.userData); changes.Size() > 0) {
            hasArrived =
                (co_await app.Client<RemoteUserDataManager>().UpdateUserData(changes, this)).success.has_value();
            known.userData = now.userData;
        } else if (const Changes more = ChangesOf(now.userAppData, known.userAppData); more.Size() > 0) {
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
    _isSending = false;
}

} // namespace warren
