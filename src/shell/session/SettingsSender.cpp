/*
 * Finds unsent settings by comparing the current values with `_known`, the last state that the
 * backend is known to have. Send first keeps the differences in a file and then starts a routine
 * that sends them until none are left. After a failure, Update calls Send again once the waiting
 * time is over. At a login, the file is read back and its changes are applied and sent, so they
 * survive a restart.
 */
#include "shell/session/SettingsSender.h"

#include "backend/FileManager.h"
#include "backend/JsonMerge.h"
#include "backend/Worker.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/Login.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "engine/Scene.h"
#include "shell/App.h"

#include <utility>

namespace warren {

namespace {

constexpr float SecondsBetweenAttempts = 10;

// Changes that haven't been sent to the backend.
struct UnsentSettings {
    OrderedMap<JsonText> userData;
    OrderedMap<JsonText> userAppData;
    std::string language; // empty if unchanged

    bool IsEmpty() const { return userData.Size() == 0 && userAppData.Size() == 0 && language.empty(); }
};

// Empty if the user has no folder; then nothing is kept or loaded.
std::optional<std::filesystem::path> FileOfUnsent() {
    return User::FileOf("settings");
}

// Returns the changed settings by name. From a group of switches, returns only the switches that have changed, so that
// changes by other devices aren't overwritten.
template<class T> OrderedMap<JsonText> ChangesOf(const T& now, const T& before) {
    const std::vector<std::string_view> settings = RecordOf<T>().RemoteUpdatableProperties();
    return *FromJson<OrderedMap<JsonText>>(*ChangedJson(ToJson(now, settings), ToJson(before, settings)));
}

template<class T> void ApplyChanges(T& settings, const OrderedMap<JsonText>& changes) {
    // If the changes can't be merged, the settings stay as they are.
    if (Result<T> merged = MergeWithJson(settings, ToJson(changes)))
        settings = std::move(*merged);
}

} // namespace

template<> Record<UnsentSettings> Describe() {
    return {
        {"userData", &UnsentSettings::userData},
        {"userAppData", &UnsentSettings::userAppData},
        {"language", &UnsentSettings::language},
    };
}

SettingsSender::Settings SettingsSender::Current() {
    return {UserData::Current(), ZBPUserAppData::Current(), User::Current().language};
}

void SettingsSender::OnCreate() {
    _login = RemoteUserManager::OnLogin().Add([this](const User&) {
        // Must come before the unsent changes are applied. `_known` then holds the state from the
        // login, and the applied changes show up as differences to send. In the opposite order,
        // they would count as already sent.
        _known = Current();
        ApplyUnsentChanges();
    });
}

void SettingsSender::Update() {
    _secondsToNextAttempt -= GetScene().clock.unscaledDelta;
    if (_isDue && _secondsToNextAttempt <= 0)
        Send();
}

void SettingsSender::Send() {
    // Writes the changes down before any request, so that they outlast a failure. If a routine is
    // already running, no second one is needed: it compares with the current settings again after
    // each successful request.
    Keep();
    if (!_sending.IsRunning())
        _sending = StartRoutine(SendChanges());
}

void SettingsSender::TakeOver(ZBPLoginResponse account) {
    // The local changes have to be determined before `_known` is replaced by the account's state.
    // They are then applied on top of the account, so they still differ from `_known` and count as
    // unsent.
    const auto userData = ChangesOf(UserData::Current(), _known.userData);
    const auto userAppData = ChangesOf(ZBPUserAppData::Current(), _known.userAppData);
    _known.userData = account.userData;
    _known.userAppData = account.userAppData;
    ApplyChanges(account.userData, userData);
    ApplyChanges(account.userAppData, userAppData);
    // Without a local change, the account's language wins: known "en", here "en" and account "fr"
    // give "fr" in both places. With one, known "en", here "de" and account "fr" give "de", and
    // `_known` stays "en", so "de" still gets sent.
    if (User::Current().language == _known.language)
        _known.language = account.user.language;
    else
        account.user.language = User::Current().language;
    RemoteUserManager::TakeOver(account);
    if (App& app = AppOf(*this); account.user.language != app.LanguageCode())
        app.SetLanguageCode(account.user.language);
}

void SettingsSender::Keep() const {
    const auto file = FileOfUnsent();
    if (!file)
        return;
    const Settings now = Current();
    const UnsentSettings unsent{ChangesOf(now.userData, _known.userData),
                                ChangesOf(now.userAppData, _known.userAppData),
                                now.language == _known.language ? std::string() : now.language};
    (void)Worker::Instance().Run<std::error_code>([file = *file, unsent]() -> std::error_code {
        // With nothing left to send, the file is removed. Otherwise the next login would apply old
        // changes again.
        if (!unsent.IsEmpty())
            return Files::Write(file, ToJson(unsent));
        std::error_code error;
        std::filesystem::remove(file, error);
        return error;
    });
}

// Applies changes that couldn't be sent before the game was closed, and sends them now.
void SettingsSender::ApplyUnsentChanges() {
    const auto file = FileOfUnsent();
    const auto unsent = file ? FileManager::LoadObjectFromFile<UnsentSettings>(*file) : Failure{"he has no folder"};
    if (!unsent)
        return;
    ApplyChanges(UserData::Current(), unsent->userData);
    ApplyChanges(ZBPUserAppData::Current(), unsent->userAppData);
    if (!unsent->language.empty())
        User::Current().language = unsent->language;
    Send();
}

// Sends all changes. Ignores a response if another player has logged in before it arrived.
Routine SettingsSender::SendChanges() {
    App& app = AppOf(*this);
    bool hasArrived = true;
    // Each pass sends one kind of change: user data first, then app data, then the language.
    // Comparing anew in each pass also catches changes made during a request. If 3 was sent and
    // the value became 5 meanwhile, `_known` gets 3, and the next pass sends 5.
    while (hasArrived && User::IsLoggedIn()) {
        const std::string userId = User::Current().id;
        const Settings now = Current();
        // A copy, so that a failed request leaves `_known` untouched and the change remains
        // unsent.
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
    // Brings the file up to date: changes that have arrived disappear from it, and the others
    // stay.
    Keep();
    _isDue = !hasArrived;
    _secondsToNextAttempt = SecondsBetweenAttempts;
}

} // namespace warren
