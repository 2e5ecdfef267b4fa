#include "backend/records/Login.h"
#include "server/Accounts.h"
#include "server/Letters.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Room.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <ctime>
#include <vector>

namespace warren {

namespace {

// Whether the guest has signed up on this device before, and waits for her letter, but now somebody else sits there.
// Whoever corrects the address that he has mistyped gives the same name and password. One of them isn't enough: a class
// may have one password, and a name can be read on the screen.
bool IsAnothersDevice(const Call& call, const CreateAccountRequest& request) {
    if (Accounts::GuestWhoAsks(call).empty())
        return false;
    const User guest = Players::Asking(call).user;
    return !guest.email.empty() && guest.email != Players::StoredEmail(request.email) &&
           (guest.usernameDisplay != Accounts::CheckName(request.usernameDisplay) ||
            !Passwords::IsOf(call, guest.id, request.password));
}

// Whoever has begun an account on this device before others did, and gives the same name and password again. Empty when
// there is none, or when the guest who is there now would lose something.
std::string FindEarlier(const Call& call, const CreateAccountRequest& request, bool isAnothersDevice) {
    constexpr int64_t Most = 5;
    const std::string guest = Accounts::GuestWhoAsks(call);
    const bool isNew = guest.empty() || call.data.Select("SELECT 1 FROM idleGuests WHERE id = ?", guest).Next();
    if (!isNew && !isAnothersDevice)
        return {};
    std::vector<std::string> ids;
    {
        Rows rows = call.data.Select(
            "SELECT id FROM ownDevices JOIN users ON id = ownDevices.user WHERE token = ? "
            "AND email IS NULL AND users.user ->> 'usernameDisplay' = ? AND id IS NOT ? LIMIT ?",
            Secrets::Hash(call.request.deviceToken), Accounts::CheckName(request.usernameDisplay), guest, Most);
        while (rows.Next())
            ids.push_back(rows.Text(0));
    }
    const auto hers =
        std::ranges::find_if(ids, [&](const auto& id) { return Passwords::IsOf(call, id, request.password); });
    return hers == ids.end() ? std::string() : *hers;
}

// It is this one's from now on, or a new guest's.
Player TakeDevice(const Call& call, const std::string& userId) {
    Accounts::LeaveDevice(call);
    Sessions::End(call.data, call.request);
    if (userId.empty())
        return Players::CreateGuest(call, call.request.deviceToken);
    call.data.Run("UPDATE users SET deviceToken = ? WHERE id = ?", Secrets::Hash(call.request.deviceToken), userId);
    return Players::Load(call, userId);
}

// A guest keeps all that he has. Until he confirms his address his device is enough to go on; whoever has mistyped the
// address signs up again.
User SignUp(Call& call, const CreateAccountRequest& request) {
    const std::string name = Accounts::CheckName(request.usernameDisplay);
    Accounts::CheckNewPassword(request.password);
    Accounts::CheckFreeEmail(call, request.email, Accounts::GuestWhoAsks(call));
    Letters::CountAsked(call);
    if (Accounts::GuestWhoAsks(call).empty())
        Accounts::LetIn(call);
    const bool isAnothers = IsAnothersDevice(call, request);
    const std::string earlier = FindEarlier(call, request, isAnothers);
    const std::string password = Passwords::Hash(call, request.password);

    // Somebody may have been faster, or he has confirmed an address meanwhile, which the new one mustn't replace.
    const std::string guestId = Accounts::GuestWhoAsks(call);
    const std::string email = Accounts::CheckFreeEmail(call, request.email, guestId);
    const bool isBack = !earlier.empty() && Players::Load(call, earlier).IsGuest();
    Player player = isBack            ? TakeDevice(call, earlier)
                    : isAnothers      ? TakeDevice(call, {})
                    : guestId.empty() ? Players::CreateGuest(call, Secrets::NewToken())
                                      : Players::Asking(call);
    if (player.user.email != email) {
        player.memory.addressSince = std::time(nullptr);
        Letters::EndLinks(call, player.user.id); // the address before may be somebody else's
    }
    player.user.email = email;
    player.user.username = player.user.usernameDisplay = name;
    player.user.signUpAge = request.signUpAge;
    Players::Save(call, player);
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", password, player.user.id);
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
