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

// The account of the player: who is logged in, and what belongs to an account. A login replaces the current records
// (`User::Current` and its like), a logout empties them, both before anybody is told.
class RemoteUserManager : public RemoteObjectManagerAsync {
public:
    using Failure = std::optional<RequestFailureInfo>; // none for a success

    // The program's own listeners are the first: they apply the player's language and settings, and begin anew after a
    // logout.
    static Event<const User&>& OnLogin();
    static Event<const User&>& OnLogout(); // with whoever it was

    // Awaited before a logout, while the session still counts. One handler.
    using LogoutHandler = std::function<Task<bool>(const User&)>;
    static LogoutHandler& OnWillLogout();

    void OnCreate() override;

    // A login that fails, or that nobody waits for any more, leaves the player where he was: a guest who mistypes a
    // password is still that guest.
    Task<RequestResult<ZBPLoginResponse>> Login(const std::string& email, const std::string& password,
                                                Component* requester,
                                                GenericCompletion<ZBPLoginResponse> completion = {});
    Task<RequestResult<ZBPLoginResponse>> LoginAsGuest(Component* requester,
                                                       GenericCompletion<ZBPLoginResponse> completion = {});
    // As the stored login says, which stays whatever the answer is; as a guest without one.
    Task<RequestResult<ZBPLoginResponse>> AutoLogin(GenericCompletion<ZBPLoginResponse> completion = {});

    // As it is now: the player may have another device.
    Task<RequestResult<ZBPLoginResponse>> GetAccount(Component* requester);
    // Asks what became of the player's deals whose answers got lost. True when one was done that seemed to have failed.
    Task<bool> SettleRequests(Component* requester);
    // That of whoever is logged in. What shows something of it is told.
    static void TakeOver(const ZBPLoginResponse& account);

    // After a failure the player is still logged in. A session that the backend has forgotten is no failure, unless its
    // player has no other way back yet. Whoever asks while a logout is under way gets the outcome of that one.
    Task<Failure> Logout();
    Task<Failure> DeleteAccount(DeleteAccountRequest request);

    // Turns a guest into an account, with all that he has.
    Task<RequestResult<User>> CreateAccount(CreateAccountRequest request, Component* requester,
                                            GenericCompletion<User> completion = {});
    Task<RequestResult<bool>> ResendConfirmation(const EmailPasswordRequest& request, Component* requester,
                                                 GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> ResetPassword(std::string email, Component* requester,
                                            GenericCompletion<bool> completion = {});
    // The new address counts once the link in its e-mail is opened. The stored login works with the old one, too.
    Task<RequestResult<bool>> ChangeEmail(const EmailPasswordRequest& request, Component* requester,
                                          GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> ChangePassword(ChangePasswordRequest request, Component* requester,
                                             GenericCompletion<bool> completion = {});

    // A record with that one member.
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
