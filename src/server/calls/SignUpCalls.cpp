#include "backend/records/Login.h"
#include "server/Accounts.h"
#include "server/Letters.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <string>

namespace warren {

namespace {

// Whoever has signed up here, and hasn't read his letter yet, may correct his address. But somebody else may sit there
// now: one of a class may have everybody's password, and a name can be read on the screen.
void CheckMayCorrect(const Call& call, const std::string& name, const std::string& password) {
    const Player guest = Players::Asking(call);
    if (!guest.user.email.empty() &&
        (!Players::IsSameName(guest.user.usernameDisplay, name) || !Passwords::IsOwn(call, guest, password)))
        throw Refusal{400, "Errors/SOMEBODY_WAITS"};
}

// Whoever has forgotten that he has an account on this device would begin anew.
void CheckHasNoneHere(const Call& call, const std::string& email, const std::string& name) {
    Rows known = call.data.Select("SELECT user ->> 'usernameDisplay' FROM users WHERE user ->> 'email' = ? AND id IN "
                                  "(SELECT user FROM ownDevices WHERE token = ?) AND id IS NOT ?",
                                  email, Secrets::Hash(call.request.deviceToken), call.userId);
    while (known.Next()) {
        if (Players::IsSameName(known.Text(0), name))
            throw Refusal{400, "Errors/HAS_ACCOUNT_HERE"};
    }
}

// A guest keeps all that he has. From then on he is known by the address and his password, and once he has read his
// letter nobody else can use the address.
User SignUp(Call& call, const CreateAccountRequest& request) {
    const std::string name = Accounts::CheckName(request.usernameDisplay);
    Accounts::CheckNewPassword(request.password, name, request.email);
    const std::string email = Accounts::CheckEmail(request.email);
    std::string guestId = Accounts::GuestWhoAsks(call);
    if (!guestId.empty())
        CheckMayCorrect(call, name, request.password);
    CheckHasNoneHere(call, email, name);
    Accounts::CheckIsFree(call, email);
    if (guestId.empty())
        Accounts::LetIn(call);
    const std::string before = Passwords::Stored(call, guestId);
    const std::string password = Accounts::HashNewPassword(call, request.password, email);

    // Somebody may have been faster, or he has confirmed an address meanwhile, which the new one mustn't replace.
    guestId = Accounts::GuestWhoAsks(call);
    Accounts::CheckIsFree(call, email);
    Accounts::CheckIsOnlyHis(call, email, password, guestId);
    if (Passwords::Stored(call, guestId) != before)
        throw Refusal{400, "Errors/SOMEBODY_WAITS"};
    Player player = guestId.empty() ? Players::CreateGuest(call, Secrets::NewToken()) : Players::Asking(call);
    if (player.user.email != email) // whoever reads at the one before gains nothing
        Letters::RemoveAll(call, player.user.id);
    player.user.email = email;
    player.user.username = player.user.usernameDisplay = name;
    player.user.signUpAge = request.signUpAge;
    Players::Save(call, player);
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", password, player.user.id);
    Passwords::NoteDevice(call, player.user.id);
    Letters::Send(call, player, Letters::Purpose::ConfirmEmail, email);
    return player.user;
}

} // namespace

void AddSignUpCalls(Router& router) {
    router.Add("POST /users/signup", Access::Public, SignUp, Keep::ForRepeats);
}

} // namespace warren
