/*
 * Sends the account requests and keeps the credential, cookie, device tokens and current records
 * in step with the responses. Login, LoginAsGuest and AutoLogin all pass through SendLogin, which
 * sets the earlier login aside, sends the request, and then either restores that login or applies
 * the new one with OnCommonLoginSuccess. Logout and DeleteAccount end in OnCommonLogout, which
 * clears the same state. Most methods are coroutines, so other requests can change the shared
 * state at each co_await. Code that needs an old value therefore copies it first, and a Ref to the
 * manager is tested before its members are used again.
 */
#include "backend/accounts/RemoteUserManager.h"

#include "backend/Credential.h"
#include "backend/RequestIds.h"
#include "backend/ServerContext.h"
#include "backend/accounts/FileMigration.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "backend/records/UserDevice.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/PerGame.h"

#include <algorithm>
#include <exception>
#include <stdexcept>
#include <utility>

namespace warren {

namespace {

// Stores the session cookie that the backend sends with a successful login.
class SessionKeeper : public IRemoteObjectManagerImplDelegate {
    void FailRequest(const RequestFailureInfo&) override {}
    void SucceedRequest(const RequestSuccessInfo<>&, const WebResponse& response) override {
        const std::string_view cookie = response.headers.Get("Set-Cookie");
        if (!cookie.empty())
            ServerContext::Instance().cookie = cookie;
    }
};

// Remembers the previous login while another one is tried.
class EarlierLogin {
public:
    // The members below are initialized before this body runs, so they hold the old credential and
    // cookie when the originals are cleared. The login request then starts without the old
    // session.
    EarlierLogin() {
        Credential::CachedCredential().reset();
        ServerContext::Instance().ClearCookie();
    }

    // Restores the previous credential and cookie, unless another login has succeeded in the meantime. If two attempts
    // overlap, the older one holds the original values and restores them.
    void RestoreLogin() {
        if (User::Current().id != _userId)
            return;
        // Empty values aren't restored. If attempt B starts while A is running, B finds the
        // credential and cookie cleared and copies nothing. When B fails it therefore changes
        // nothing, and when A fails it puts the original values back.
        if (_credential)
            Credential::CachedCredential() = std::move(_credential);
        if (!_cookie.empty())
            ServerContext::Instance().cookie = std::move(_cookie);
    }

    // Restores the stored login after a guest login, so that the player can return to the account.
    void RestoreCredential() { Credential::CachedCredential() = std::move(_credential); }

private:
    std::string _userId = User::Current().id;
    std::optional<Credential> _credential = Credential::CachedCredential();
    std::string _cookie = ServerContext::Instance().cookie;
};

// Rejects a response without a user id, because an empty id stands for "not logged in" elsewhere
// in this code. The message gives only the size, since the text can contain a device token.
ZBPLoginResponse ReadLogin(const std::string& text) {
    Result<ZBPLoginResponse> response = FromJson<ZBPLoginResponse>(text);
    if (!response || response->user.id.empty())
        throw std::runtime_error("Failed to read a login response of " + std::to_string(text.size()) + " bytes");
    return std::move(*response);
}

// Changes both tokens, the copy in ServerContext and the stored record together. The parameters
// are copies, because ReplaceDeviceToken passes members of the very record that is overwritten
// here.
void SetDeviceTokens(std::string token, std::string earlierToken) {
    UserDevice& device = UserDevice::Current();
    device.token = std::move(token);
    device.earlierToken = std::move(earlierToken);
    ServerContext::Instance().deviceToken = device.token;
    UserDevice::SaveWithBackup();
}

// Stores a new device token. Keeps the previous one until the new one has worked, because a proxy may have changed the
// response, and the token is all that identifies a guest.
void ReplaceDeviceToken(const std::string& token) {
    constexpr size_t Longest = 256;
    const UserDevice& device = UserDevice::Current();
    // Allows only visible ASCII characters, so no spaces, line breaks or other control characters.
    // An empty token would pass, but OnCommonLoginSuccess doesn't hand one over.
    const bool isHeader = std::ranges::all_of(token, [](char c) { return c > ' ' && c <= '~'; });
    if (!isHeader || token.size() > Longest) {
        Logger::Warn("RemoteUserManager", "The backend sends a device token that can't be one");
        return;
    }
    Logger::Info("RemoteUserManager", "The backend replaces the device token");
    // A token that hasn't worked yet must not push out the one that has. If B replaces A, A
    // becomes the earlier token. If C arrives before B has been confirmed, the earlier token is
    // still A, and B is dropped.
    SetDeviceTokens(token, device.earlierToken.empty() ? device.token : device.earlierToken);
}

// Whether the backend doesn't know the device token: it then refuses the login or creates a new guest.
bool IsUnknownDevice(const RequestResult<ZBPLoginResponse>& login) {
    return login.failure ? login.failure->IsRefusal()
                         : login.success && login.success->responseObject.userAppData.sessionCount <= 1;
}

// The order matters. The user must be current before MovePlayerFiles, which compares each file's
// owner with it, and the event comes last, so that listeners find the new records and the moved
// files.
void OnCommonLoginSuccess(const ZBPLoginResponse& response) {
    UserData::Current() = response.userData;
    ZBPUserAppData::Current() = response.userAppData;
    UserAppSession session;
    session.id = response.userAppSession;
    session.user = response.user.id;
    UserAppSession::Current() = std::move(session);
    User::SetCurrent(response.user);
    FileMigration::MovePlayerFiles();
    if (!response.updatedToken.empty())
        ReplaceDeviceToken(response.updatedToken);
    RemoteUserManager::OnLogin().Raise(User::Current());
}

// `former` must be a copy and not a reference to User::Current(), which is emptied here before the
// event passes `former` on.
void OnCommonLogout(const User& former) {
    // Must come before SaveCredential, or it would delete the e-mail that is kept. The empty
    // password saved with that e-mail makes AutoLogin log in as a guest.
    Credential::DeleteCredential();
    ServerContext::Instance().ClearCookie();
    if (!former.email.empty()) // keeps the e-mail for the login page, even if it is unconfirmed
        Credential::SaveCredential(former, "");
    UserData::Current() = {};
    ZBPUserAppData::Current() = {};
    UserAppSession::Current().reset();
    User::SetCurrent({});
    RemoteUserManager::OnLogout().Raise(former);
}

constexpr int WrongPassword = 400;
constexpr int UnconfirmedAddress = 412;

// Tells a definite answer about the e-mail and password from other failures, which leave open
// whether they are right. AutoLogin tries its next pair only after such an answer, and
// ChangePassword takes back the new password only then.
bool IsRefused(const RequestFailureInfo& failure) {
    return failure.Says(WrongPassword) || failure.Says(UnconfirmedAddress);
}

} // namespace

Event<const User&>& RemoteUserManager::OnLogin() {
    static PerGame<Event<const User&>> event;
    return *event;
}

Event<const User&>& RemoteUserManager::OnLogout() {
    static PerGame<Event<const User&>> event;
    return *event;
}

RemoteUserManager::LogoutHandler& RemoteUserManager::OnWillLogout() {
    static PerGame<LogoutHandler> handler;
    return *handler;
}

void RemoteUserManager::OnCreate() {
    RemoteObjectManagerAsync::OnCreate();
    // Static, because the delegate is a plain pointer that must stay valid. The keeper has no
    // state of its own, so managers can share it.
    static SessionKeeper sessionKeeper;
    implementation->delegate = &sessionKeeper;
    // Loads only into an empty cache, so that a manager created later doesn't replace the login in
    // use.
    if (!Credential::CachedCredential())
        Credential::LoadCredential();
}

Task<RequestResult<ZBPLoginResponse>> RemoteUserManager::Login(const std::string& email, const std::string& password,
                                                               Component* requester,
                                                               GenericCompletion<ZBPLoginResponse> completion) {
    return SendLogin("/users/login/v2", {{email, password}, UserDevice::Current()}, requester, std::move(completion));
}

Task<RequestResult<ZBPLoginResponse>> RemoteUserManager::LoginAsGuest(Component* requester,
                                                                      GenericCompletion<ZBPLoginResponse> completion) {
    // The empty e-mail and password mark a guest login. SendLogin tells the two kinds apart by the
    // password.
    return SendLogin("/users/login/v2/guest", {{}, UserDevice::Current()}, requester, std::move(completion));
}

Task<RequestResult<ZBPLoginResponse>> RemoteUserManager::AutoLogin(GenericCompletion<ZBPLoginResponse> completion) {
    const Ref<RemoteUserManager> self = this;
    // A copy, because each attempt clears the cached credential while it runs.
    const std::optional<Credential> stored = Credential::CachedCredential();
    if (!stored || stored->password.empty())
        co_return co_await LoginAsGuest(this, std::move(completion));
    // Collects what else may be valid after a change whose outcome is unknown. With e-mail a,
    // password p, new passwords q and r, and new e-mail b, the attempts are a/p, a/q, a/r and b/p.
    std::vector<std::pair<std::string, std::string>> others;
    for (const std::string& password : stored->newPasswords)
        others.emplace_back(stored->email, password);
    if (!stored->newEmail.empty())
        others.emplace_back(stored->newEmail, stored->password);
    RequestResult<ZBPLoginResponse> result = co_await Login(stored->email, stored->password, this);
    for (const auto& [email, password] : others) {
        // After a success, or a failure that isn't about the login data, the remaining pairs are
        // skipped and that result stands.
        if (self && result.failure && IsRefused(*result.failure))
            result = co_await Login(email, password, this);
    }
    // Looked up again, because the failed attempt has put the credential back into the cache. The
    // flag marks it there without removing it.
    if (auto& known = Credential::CachedCredential(); known && result.failure && result.failure->IsRefusal())
        known->isRefused = true;
    // The single attempts get no completion, so the caller hears only of the final result.
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<ZBPLoginResponse>> RemoteUserManager::SendLogin(std::string_view path, LoginRequest login,
                                                                   Component* requester,
                                                                   GenericCompletion<ZBPLoginResponse> completion) {
    const Ref<RemoteUserManager> self = this;
    // Must be created before the request is sent, because its constructor removes the old cookie
    // and credential.
    EarlierLogin earlier;
    // Takes the earlier token out of the request, so that only the current one is sent. It is kept
    // here for a second attempt.
    const std::string earlierToken = std::exchange(login.device.earlierToken, {});
    RequestResult<ZBPLoginResponse> result =
        co_await SendRequestAsync<ZBPLoginResponse>(POSTRequest(path), ToJson(login), requester, ReadLogin, {});
    // Only a guest login tests the device token. A login with a password can succeed without it,
    // and so proves nothing about it.
    if (self && login.password.empty() && !earlierToken.empty()) {
        // Goes back to the earlier token and tries once more. The first attempt may have created a
        // new guest, so the cookie of that session has to go before the second request.
        if (IsUnknownDevice(result)) {
            login.device.token = earlierToken;
            SetDeviceTokens(earlierToken, {});
            ServerContext::Instance().ClearCookie();
            result =
                co_await SendRequestAsync<ZBPLoginResponse>(POSTRequest(path), ToJson(login), requester, ReadLogin, {});
        } else if (result.success) {
            // The current token has worked, so the earlier one is dropped. This happens before
            // OnCommonLoginSuccess, so that if the response brings yet another token, the one that
            // has just worked becomes the earlier token.
            SetDeviceTokens(login.device.token, {});
        }
    }
    if (!result.success) {
        earlier.RestoreLogin();
    } else {
        const ZBPLoginResponse& response = result.success->responseObject;
        // The credential is settled before OnCommonLoginSuccess raises the event, so that
        // listeners already see the final one. A guest login has no password to save and puts the
        // account's credential back.
        if (!login.password.empty())
            Credential::SaveCredential(response.user, login.password);
        else
            earlier.RestoreCredential();
        OnCommonLoginSuccess(response);
    }
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<ZBPLoginResponse>> RemoteUserManager::GetAccount(Component* requester) {
    // Only fetches. The current records change when the result is passed to TakeOver.
    return SendRequestAsync<ZBPLoginResponse>(GETRequest("/users/account"), {}, requester, ReadLogin, {});
}

Task<bool> RemoteUserManager::SettleRequests(Component* requester) {
    const std::vector<std::string> ids = RequestIds::Instance().BeginToSettle();
    if (ids.empty())
        co_return false;
    const auto result =
        co_await SendRequestAsync<std::vector<std::string>>(POSTRequest("/requests/settle"), ToJson(ids), requester);
    // Without an answer, Settle isn't called, since nothing is known about the outcome of these
    // requests.
    if (!result.success)
        co_return false;
    co_return RequestIds::Instance().Settle(result.success->responseObject);
}

// Remembers the old rabbit and unlocked items before overwriting them, to find out what has
// changed. All three records are replaced before the first event, so no listener sees old and new
// ones mixed. The inventory event is raised every time, the other two only after a change.
void RemoteUserManager::TakeOver(const ZBPLoginResponse& account) {
    const std::string rabbit = ToJson(UserData::Current().equippedRabbit);
    const auto unlocked = ZBPUserAppData::Current().unlockedBuilderItemIds;
    User::Current() = account.user;
    UserData::Current() = account.userData;
    ZBPUserAppData::Current() = account.userAppData;
    UserData::OnInventoryUpdated().Raise(UserData::Current());
    if (account.userAppData.unlockedBuilderItemIds != unlocked)
        ZBPUserAppData::OnBuilderItemsUnlocked().Raise();
    if (ToJson(account.userData.equippedRabbit) != rabbit)
        UserData::OnEquippedRabbitUpdated().Raise(UserData::Current().equippedRabbit);
}

Task<RemoteUserManager::Failure> RemoteUserManager::Logout() {
    // A second caller waits on its own TaskSource instead of sending another request, and gets the
    // result of the first.
    if (_isLoggingOut)
        co_return co_await _alsoLoggingOut.emplace_back().GetTask();
    const Ref<RemoteUserManager> self = this;
    _isLoggingOut = true;
    Failure failure = co_await LogoutOnce();
    if (self) {
        // The flag is reset and the list emptied before the waiting calls are completed, because
        // their code may run at once and call Logout again. That call then starts a new logout and
        // doesn't alter the list in this loop.
        _isLoggingOut = false;
        for (TaskSource<Failure>& other : std::exchange(_alsoLoggingOut, {}))
            other.Complete(failure);
    }
    co_return failure;
}

Task<RemoteUserManager::Failure> RemoteUserManager::LogoutOnce() {
    const Ref<RemoteUserManager> self = this;
    const User former = User::Current();
    LogInfo(*this, former.id.empty() ? "Logout: User is not logged in, completing with success"
                                     : "Logout: Logging out user " + former.id);
    try {
        // Works on a copy, so that replacing the handler during the wait doesn't destroy the one
        // that is running. Its result isn't used, and an exception is only logged, so the handler
        // can delay a logout but not prevent it.
        if (const LogoutHandler handler = OnWillLogout())
            co_await handler(former);
    } catch (const std::exception& exception) {
        Logger::Exception("RemoteUserManager", exception, "Logout goes on without its handler");
    }
    // Without a logged-in user there is no session to end, so only the local state is cleared.
    if (self && !former.id.empty()) {
        RequestResult<bool> result = co_await SendRequestAsync<bool>(GETRequest("/users/logout"), nullptr);
        // A forbidden request means that the session is over already. This counts as a logout only
        // if the address is confirmed. Otherwise the failure is returned before OnCommonLogout,
        // and the player's records and credential stay.
        const bool hadEnded = result.failure && result.failure->IsForbidden() && !former.confirmedAt.empty();
        if (result.failure && !hadEnded)
            co_return std::move(result.failure);
    }
    if (self)
        OnCommonLogout(former);
    co_return std::nullopt;
}

Task<RemoteUserManager::Failure> RemoteUserManager::DeleteAccount(DeleteAccountRequest request) {
    const User former = User::Current();
    if (former.id.empty()) {
        LogWarning(*this, "User is not logged in, cannot delete account");
    } else {
        LogInfo(*this, "Deleting account for user " + former.id);
        RequestResult<bool> result =
            co_await SendRequestAsync<bool>(POSTRequest("/users/deleteAccount"), ToJson(request), nullptr);
        if (!result.success)
            co_return std::move(result.failure);
    }
    // Also reached when nobody is logged in: the local state is cleared and the call succeeds, as
    // in Logout.
    OnCommonLogout(former);
    co_return std::nullopt;
}

Task<RequestResult<User>> RemoteUserManager::CreateAccount(CreateAccountRequest request, Component* requester,
                                                           GenericCompletion<User> completion) {
    RequestResult<User> result =
        co_await SendRequestAsync<User>(POSTRequest("/users/signup"), ToJson(request), requester);
    if (result.success) {
        const User& account = result.success->responseObject;
        Credential::SaveCredential(account, request.password);
        // The signup keeps the guest's id, so the current record is updated only if it still has
        // that id. Another player may have logged in during the request.
        if (account.id == User::Current().id)
            User::Current() = account;
    }
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<bool>> RemoteUserManager::ResendConfirmation(const EmailPasswordRequest& request,
                                                                Component* requester,
                                                                GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(POSTRequest("/users/resendConfirmation"), ToJson(request), requester,
                                  std::move(completion));
}

Task<RequestResult<bool>> RemoteUserManager::ResetPassword(std::string email, Component* requester,
                                                           GenericCompletion<bool> completion) {
    LogInfo(*this, "Requesting password reset...");
    // Sends the request without the session cookie. After a failure the cookie is put back, unless
    // another response has brought a new one in the meantime. After a success it stays removed.
    const std::string cookie = std::exchange(ServerContext::Instance().cookie, {});
    RequestResult<bool> result = co_await SendRequestAsync<bool>(
        POSTRequest("/users/forgotPassword"), ToJson(EmailPasswordRequest{std::move(email), {}}), requester);
    if (result.success)
        Logger::Info("RemoteUserManager", "Password reset email sent!");
    else if (!ServerContext::Instance().HasCookie())
        ServerContext::Instance().cookie = cookie;
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<bool>> RemoteUserManager::ChangeEmail(const EmailPasswordRequest& request, Component* requester,
                                                         GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(PUTRequest("/users/changeEmail"), ToJson(request), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteUserManager::ChangePassword(ChangePasswordRequest request, Component* requester,
                                                            GenericCompletion<bool> completion) {
    // Copied before SaveNewPassword changes the credential, so that a refusal can restore it
    // exactly.
    const std::optional<Credential> earlier = Credential::CachedCredential();
    // Keeps both passwords until a response confirms one of them, because the next response may get lost.
    Credential::SaveNewPassword(request.newPassword);
    RequestResult<bool> result =
        co_await SendRequestAsync<bool>(PUTRequest("/users/changePassword"), ToJson(request), requester);
    // A success leaves only the new password, and a refusal only the earlier state. After any
    // other failure both passwords stay stored, and AutoLogin tries them in turn.
    if (result.success)
        Credential::SaveCredential(User::Current(), request.newPassword);
    else if (result.failure && IsRefused(*result.failure))
        Credential::Restore(earlier);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<User>> RemoteUserManager::GetProperty(std::string_view property, Component* requester,
                                                         GenericCompletion<User> completion) {
    return SendRequestAsync<User>(GETRequest("/users?property=" + Url::Escape(property)), requester,
                                  std::move(completion));
}

Task<RequestResult<User>> RemoteUserManager::UpdateUser(const User& user,
                                                        const std::vector<std::string_view>& properties,
                                                        Component* requester, GenericCompletion<User> completion) {
    return SendRequestAsync<User>(PUTRequest("/users"), ToJson(user, properties), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteUserManager::UnlinkEthAddress(GenericCompletion<bool> completion) {
    RequestResult<bool> result = co_await SendRequestAsync<bool>(PUTRequest("/users/unlinkEthAddress"), nullptr);
    // The local record changes only after the backend has confirmed, so a failure leaves the
    // address visible.
    if (result.success)
        User::Current().ethAddress.clear();
    Tell(completion, result);
    co_return result;
}

} // namespace warren
