#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "engine/Event.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct ChangePasswordRequest;
struct CreateAccountRequest;
struct Credential;
struct DeleteAccountRequest;
struct EmailPasswordRequest;
struct LoginRequest;
struct User;
struct ZBPLoginResponse;

// Manages the player's account and login. A login replaces the current records (`User::Current` and the like), and a
// logout clears them, both before the events are raised.
class RemoteUserManager : public RemoteObjectManagerAsync {
public:
    using Failure = std::optional<RequestFailureInfo>; // empty for a success

    // Raised after a login or logout. The program's own listeners run first: they apply the player's language and
    // settings, and restart the game after a logout.
    static Event<const User&>& OnLogin();
    static Event<const User&>& OnLogout(); // called with the user who was logged in

    // Awaited before a logout, while the session is still valid. There is only one handler.
    using LogoutHandler = std::function<Task<bool>(const User&)>;
    static LogoutHandler& OnWillLogout();

    void OnCreate() override;

    // If a login fails, or the requester is gone, the previous login stays valid: a guest who mistypes a password
    // remains the same guest.
    Task<RequestResult<ZBPLoginResponse>> Login(const std::string& email, const std::string& password,
                                                Component* requester,
                                                GenericCompletion<ZBPLoginResponse> completion = {});
    Task<RequestResult<ZBPLoginResponse>> LoginAsGuest(Component* requester,
                                                       GenericCompletion<ZBPLoginResponse> completion = {});
    // Logs in with the stored login, or as a guest if there is none. The stored login is kept even if the backend
    // refuses it.
    Task<RequestResult<ZBPLoginResponse>> AutoLogin(GenericCompletion<ZBPLoginResponse> completion = {});

    // Fetches the current account, which may have changed on another device.
    Task<RequestResult<ZBPLoginResponse>> GetAccount(Component* requester);
    // Asks the backend about purchases and other deals whose responses got lost. Returns true if one of them was
    // carried out although it seemed to have failed.
    Task<bool> SettleRequests(Component* requester);
    // Replaces the current player's records, and raises the events for those that have changed.
    static void TakeOver(const ZBPLoginResponse& account);

    // If a logout fails, the player is still logged in. If the session has already ended on the backend, the logout
    // succeeds. It fails nevertheless for a player with an unconfirmed e-mail address, who couldn't log in again. A
    // call during a logout returns the result of that logout.
    Task<Failure> Logout();
    Task<Failure> DeleteAccount(DeleteAccountRequest request);

    // Turns the current guest into an account, which keeps everything that the guest owns.
    Task<RequestResult<User>> CreateAccount(CreateAccountRequest request, Component* requester,
                                            GenericCompletion<User> completion = {});
    Task<RequestResult<bool>> ResendConfirmation(const EmailPasswordRequest& request, Component* requester,
                                                 GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> ResetPassword(std::string email, Component* requester,
                                            GenericCompletion<bool> completion = {});
    // Sends an e-mail to the new address, which becomes valid when the player opens the link in that e-mail. Until then
    // the stored login uses the old address.
    Task<RequestResult<bool>> ChangeEmail(const EmailPasswordRequest& request, Component* requester,
                                          GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> ChangePassword(ChangePasswordRequest request, Component* requester,
                                             GenericCompletion<bool> completion = {});

    // Returns a record that contains only this property.
    Task<RequestResult<User>> GetProperty(std::string_view property, Component* requester,
                                          GenericCompletion<User> completion = {});
    // Sends only the named members.
    Task<RequestResult<User>> UpdateUser(const User& user, const std::vector<std::string_view>& properties,
                                         Component* requester, GenericCompletion<User> completion = {});
    Task<RequestResult<bool>> UnlinkEthAddress(GenericCompletion<bool> completion = {});

private:
    Task<RequestResult<ZBPLoginResponse>> SendLogin(std::string_view path, LoginRequest login, Component* requester,
                                                    GenericCompletion<ZBPLoginResponse> completion);
    Task<Failure> LogoutOnce();

    bool _isLoggingOut = false;
    std::vector<TaskSource<Failure>> _alsoLoggingOut;
};

} // namespace warren
