#include "backend/records/Login.h"
#include "server/Accounts.h"
#include "server/BegunAddresses.h"
#include "server/Letters.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Room.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <string>
#include <vector>

namespace warren {

namespace {

// Whoever has begun an account on this device, and waits for his letter, may have mistyped the address and correct it.
// But somebody else may sit there now: one of a class or family may have everybody's password, and a name can be read
// on the screen.
void CheckWhoeverWaits(const Call& call, const User& guest, const std::string& name, const std::string& password) {
    if (!Players::IsSameName(guest.usernameDisplay, name) || !Passwords::IsOf(call, guest.id, password))
        throw Refusal{400, "Errors/SOMEBODY_WAITS"};
}

// Whoever has mistyped his address or his password, and has logged out since, can't log in with the right one, and
// would begin anew. But two of a class may have one name, like addresses and the same password, too.
void CheckHasNone(const Call& call, const std::string& email, const std::string& name, const std::string& password) {
    for (const std::string& id : Players::FindAlike(call, email, name)) {
        const User other = Players::Load(call, id).user;
        if (BegunAddresses::Has(call, other, email))
            throw Refusal{400, "Errors/HAS_ACCOUNT_HERE"};
        if (Passwords::IsOf(call, id, password))
            throw Refusal{.term = "Errors/HAS_LIKE_ADDRESS", .detail = other.email};
    }
}

// Neither of whoever was here before him, nor one of his own from another time.
void CheckHasNotBegun(const Call& call, const std::string& guestId, const std::string& email, const std::string& name,
                      const std::string& password) {
    const User guest = guestId.empty() ? User() : Players::Asking(call).user;
    if (guest.email.empty())
        CheckHasNone(call, email, name, password);
    else
        CheckWhoeverWaits(call, guest, name, password);
}

// A guest keeps all that he has. From then on he is known by the address and his password, and once he has read his
// letter nobody else can use the address.
User SignUp(Call& call, const CreateAccountRequest& request) {
    const std::string name = Accounts::CheckName(request.usernameDisplay);
    Accounts::CheckNewPassword(request.password, name, request.email);
    std::string guestId = Accounts::GuestWhoAsks(call);
    const std::string email = Accounts::CheckEmail(request.email);
    CheckHasNotBegun(call, guestId, email, name, request.password); // also when the right address is his sister's
    Accounts::CheckMayHave(call, email);
    if (guestId.empty())
        Accounts::LetIn(call);
    const std::string before = Passwords::Stored(call, guestId);
    const std::string password = Passwords::Hash(call, request.password, email);

    // Somebody may have been faster, or he has confirmed an address meanwhile, which the new one mustn't replace.
    guestId = Accounts::GuestWhoAsks(call);
    Accounts::CheckIsFree(call, email);
    if (!before.empty()) // a list can be a line off, and he takes the address that the one before has just given up
        BegunAddresses::LeaveTo(call, name, email, password);
    Accounts::CheckIsOnlyHis(call, email, password, guestId);
    if (Passwords::Stored(call, guestId) != before)
        throw Refusal{400, "Errors/SOMEBODY_WAITS"};
    Player player = guestId.empty() ? Players::CreateGuest(call, Secrets::NewToken()) : Players::Asking(call);
    if (player.user.email != email) // the one before may be somebody else's, who would get in without a password
        Letters::EndLinks(call, player.user.id, Letters::Purpose::NewPassword);
    BegunAddresses::Change(call, player, email);
    player.user.username = player.user.usernameDisplay = name;
    player.user.signUpAge = request.signUpAge;
    Players::Save(call, player);
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", password, player.user.id);
    Passwords::NotePlaces(call, player.user.id);
    Letters::Send(call, player, Letters::Purpose::ConfirmEmail, email);
    if (player.user.id != call.userId)
        Room::Charge(call, player.user.id);
    return player.user;
}

} // namespace

void AddSignUpCalls(Router& router) {
    router.Add("POST /users/signup", Access::Public, SignUp, Keep::ForRepeats);
}

} // namespace warren
