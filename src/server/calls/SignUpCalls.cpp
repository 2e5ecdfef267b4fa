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

// A guest becomes the account, and keeps everything. Players who are logged in to an account can't sign up for another,
// because they probably only want to correct the e-mail address.
Player PlayerForAccount(const Call& call) {
    if (call.userId.empty())
        return Players::CreateGuest(call, Secrets::NewToken());
    Player player = Players::LoadCaller(call);
    if (!player.IsGuest())
        throw Refusal{400, "Errors/LOGGED_IN"};
    return player;
}

// Creates the account. It is valid at once, because there may be no mail service; the e-mail is only needed to confirm
// the address.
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
