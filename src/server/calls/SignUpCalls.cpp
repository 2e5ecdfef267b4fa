#include "backend/records/Login.h"
#include "core/DateTimeExtensions.h"
#include "server/Accounts.h"
#include "server/EmailLinks.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <string>

namespace warren {

namespace {

// Returns the player who gets the new account: the guest, who keeps everything, or a new player. Refuses callers who
// have an account, because they probably only want to correct its e-mail address.
Player PlayerForAccount(const Call& call) {
    if (call.userId.empty())
        return Players::CreateGuest(call, Secrets::NewToken());
    Player player = Players::LoadCaller(call);
    if (!player.IsGuest())
        throw Refusal{400, "Errors/LOGGED_IN"};
    return player;
}

// Creates the account. The player can use it immediately, because there may be no mail service; the e-mail is only
// needed to confirm the address.
User SignUp(Call& call, const CreateAccountRequest& request) {
    const std::string name = Accounts::CheckName(request.usernameDisplay);
    Accounts::CheckNewPassword(request.password, name, request.email);
    const std::string email = Accounts::CheckEmail(request.email);
    Accounts::CheckIsFree(call, email);
    const std::string password = Passwords::Hash(call, request.password);
    Accounts::CheckIsFree(call, email);

    Player player = PlayerForAccount(call);
    player.user.email = email;
    player.user.username = player.user.usernameDisplay = name;
    player.user.signUpAge = request.signUpAge;
    player.user.confirmedAt = DateTimeHelper::NowISO8601String();
    Players::Save(call, player);
    call.data.Run("UPDATE users SET password = ?, deviceToken = NULL WHERE id = ?", password, player.user.id);
    Passwords::RememberDevice(call, player.user.id);
    EmailLinks::Send(call, player, EmailLinks::Purpose::ConfirmEmail, email);
    return player.user;
}

} // namespace

void AddSignUpCalls(Router& router) {
    router.Add("POST /users/signup", Access::Public, SignUp, Keep::ForRetries);
}

} // namespace warren
