#include "backend/records/Login.h"
#include "server/Accounts.h"
#include "server/Changes.h"
#include "server/EmailLinks.h"
#include "server/Follows.h"
#include "server/IdempotencyStore.h"
#include "server/Items.h"
#include "server/LevelRecords.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace warren {

namespace {

// Sends an e-mail to the new address, which becomes valid when the player opens the link in it.
bool ChangeEmail(Call& call, const EmailPasswordRequest& request) {
    const Player player = Players::LoadCaller(call);
    if (player.IsGuest())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Passwords::Check(call, player, request.password);
    const std::string email = Accounts::CheckEmail(request.email);
    Accounts::CheckIsFree(call, email);
    EmailLinks::Send(call, player, EmailLinks::Purpose::ChangeEmail, email);
    return true;
}

// Accounts that share an e-mail address need different passwords, because the password selects the account.
void CheckPasswordIsUnique(const Call& call, const Player& player, const std::string& password) {
    const std::string& email = player.user.email;
    if (Accounts::WithEmail(call, email).size() == 1)
        return;
    const std::string owner = Passwords::FindAccount(call, email, password);
    if (!owner.empty() && owner != player.user.id)
        throw Refusal{400, "Errors/HAS_ACCOUNT"};
}

bool ChangePassword(Call& call, const ChangePasswordRequest& request) {
    const Player player = Players::LoadCaller(call);
    if (player.IsGuest())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Accounts::CheckNewPassword(request.newPassword, player.user.usernameDisplay, player.user.email);
    Passwords::Check(call, player, request.password);
    const std::string before = Passwords::Stored(call, call.userId);
    CheckPasswordIsUnique(call, player, request.newPassword);
    const std::string hash = Passwords::Hash(call, request.newPassword);
    if (Passwords::Stored(call, call.userId) != before) // the password was changed from another device in the meantime
        throw Refusal{400, Passwords::Wrong};
    Passwords::Replace(call, call.userId, hash);
    return true;
}

bool DeleteAccount(Call& call, const DeleteAccountRequest& request) {
    constexpr int64_t Portion = 20; // sessions deleted at a time; few, because a recorded round can have a megabyte
    const Player player = Players::LoadCaller(call);
    Passwords::Check(call, player, request.password);
    while (call.data.Run("DELETE FROM bugReports WHERE rowid IN (SELECT rowid FROM bugReports WHERE user = ? LIMIT 1)",
                         call.userId) > 0)
        call.Yield(); // lets other requests run, because each report can have up to 10 MB
    while (call.data.Run("DELETE FROM userLevelSessions WHERE number IN "
                         "(SELECT number FROM userLevelSessions WHERE user = ? LIMIT ?)",
                         call.userId, Portion) == Portion)
        call.Yield(); // lets other requests run, because a player can have thousands of sessions
    while (LevelRecords::DeleteDependentBatch(call.data, call.userId))
        call.Yield();
    while (Follows::EndBatch(call.data, call.userId))
        call.Yield(); // lets other requests run, because a player can have thousands of followers
    Items::ReturnUnique(call, call.userId);
    EmailLinks::RemoveAll(call, call.userId);
    call.data.Run("DELETE FROM users WHERE id = ?", call.userId); // cascades to all tables that refer to the user
    call.hasLeft = true;
    return true;
}

User GetUser(Call& call) {
    return Players::LoadCaller(call).user;
}

// Returns the ids of the requests that were carried out. Cancels the others for good.
std::vector<std::string> SettleRequests(Call& call, const std::vector<std::string>& ids) {
    std::vector<std::string> done;
    std::ranges::copy_if(ids, std::back_inserter(done),
                         [&](const auto& id) { return IdempotencyStore::ResolveOrCancel(call, id); });
    return done;
}

User UpdateUser(Call& call, const JsonText& changes) {
    Player player = Players::LoadCaller(call);
    const std::string before = player.user.usernameDisplay;
    ReadSettings(changes, player.user);
    if (player.user.usernameDisplay != before)
        player.user.usernameDisplay = Accounts::CheckName(player.user.usernameDisplay);
    if (player.user.language.empty() || player.user.language.size() > 8)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    if (!player.IsGuest())
        player.user.username = player.user.usernameDisplay;
    Players::Save(call, player);
    return player.user;
}

bool UnlinkEthAddress(Call& call) {
    Player player = Players::LoadCaller(call);
    player.user.ethAddress.clear();
    Players::Save(call, player);
    return true;
}

} // namespace

void AddAccountCalls(Router& router) {
    router.Add("PUT /users/changeEmail", Access::Player, ChangeEmail, Keep::ForRetries);
    router.Add("PUT /users/changePassword", Access::Player, ChangePassword, Keep::ForRetries);
    router.Add("POST /users/deleteAccount", Access::Player, DeleteAccount, Keep::ForRetries);
    router.Add("GET /users", Access::Player, GetUser);
    router.Add("POST /requests/settle", Access::Player, SettleRequests);
    router.Add("PUT /users", Access::Player, UpdateUser);
    router.Add("PUT /users/unlinkEthAddress", Access::Player, UnlinkEthAddress);
}

} // namespace warren
