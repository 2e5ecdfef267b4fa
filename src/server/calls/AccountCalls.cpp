#include "backend/records/Login.h"
#include "server/Accounts.h"
#include "server/Answers.h"
#include "server/Changes.h"
#include "server/Follows.h"
#include "server/Items.h"
#include "server/Letters.h"
#include "server/LevelRecords.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace warren {

namespace {

// The new address counts, for rights as for logging in, once he has read the letter there.
bool ChangeEmail(Call& call, const EmailPasswordRequest& request) {
    const Player player = Players::Asking(call);
    if (player.IsGuest())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Passwords::CheckOwn(call, player, request.password);
    const std::string email = Accounts::CheckEmail(request.email);
    Accounts::CheckIsFree(call, email);
    Accounts::CheckIsOnlyHis(call, email, Accounts::HashNewPassword(call, request.password, email), player.user.id);
    Letters::Send(call, player, Letters::Purpose::ChangeEmail, email);
    return true;
}

// Whoever hasn't heard that his password is changed asks again, and gives the old one.
bool HasChangedPassword(const Call& call, const Player& player, const ChangePasswordRequest& request) {
    try {
        Passwords::CheckOwn(call, player, request.password);
        return false;
    } catch (const Refusal& refusal) {
        if (refusal.term != Passwords::Wrong)
            throw;
        const std::string asked = Passwords::Hash(call, request.newPassword, player.user.email);
        if (Passwords::Stored(call, player.user.id) != asked)
            throw;
        return true;
    }
}

// Also while he waits for his letter, and has begun the account on another device.
bool ChangePassword(Call& call, const ChangePasswordRequest& request) {
    const Player player = Players::Asking(call);
    if (player.user.email.empty())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Accounts::CheckNewPassword(request.newPassword, player.user.usernameDisplay, player.user.email);
    // One who knows the password of somebody else mustn't end her letter by changing nothing, again and again.
    if (HasChangedPassword(call, player, request) || request.newPassword == request.password)
        return true;
    const std::string before = Passwords::Stored(call, call.userId);
    const std::string password = Accounts::HashNewPassword(call, request.newPassword, player.user.email);
    Accounts::CheckIsOnlyHis(call, player.user.email, password, player.user.id);
    const std::string device = Secrets::Hash(call.request.deviceToken);
    if (call.data.Run("UPDATE users SET password = ?, deviceToken = iif(deviceToken IS NULL OR deviceToken = ?, "
                      "deviceToken, ?) WHERE id = ? AND password = ?",
                      password, device, Secrets::Hash(Secrets::NewToken()), call.userId, before) == 0 &&
        Passwords::Stored(call, call.userId) != password) // another call was faster
        throw Refusal{400, Passwords::Wrong};
    Letters::Remove(call, call.userId, Letters::Purpose::NewPassword); // somebody may have asked for one to read it
    Sessions::EndOthers(call.data, call.request, call.userId);
    return true;
}

bool DeleteAccount(Call& call, const DeleteAccountRequest& request) {
    constexpr int64_t Portion = 20; // a round may have a megabyte
    const Player player = Players::Asking(call);
    Passwords::CheckOwn(call, player, request.password);
    while (call.data.Run("DELETE FROM bugReports WHERE rowid IN (SELECT rowid FROM bugReports WHERE user = ? LIMIT 1)",
                         call.userId) > 0)
        call.Rest(); // they may have 10 MB each
    while (call.data.Run("DELETE FROM userLevelSessions WHERE number IN "
                         "(SELECT number FROM userLevelSessions WHERE user = ? LIMIT ?)",
                         call.userId, Portion) == Portion)
        call.Rest(); // he may have played for years
    while (LevelRecords::LetSomeGo(call.data, call.userId))
        call.Rest();
    while (Follows::EndSome(call.data, call.userId))
        call.Rest(); // thousands may follow him
    Items::ReturnUnique(call, call.userId);
    Letters::RemoveAll(call, call.userId);
    call.data.Run("DELETE FROM users WHERE id = ?", call.userId); // and all that refers to him
    call.hasLeft = true;
    return true;
}

User GetUser(Call& call) {
    return Players::Asking(call).user;
}

// Of the requests with these ids, those that were done.
std::vector<std::string> SettleRequests(Call& call, const std::vector<std::string>& ids) {
    std::vector<std::string> done;
    std::ranges::copy_if(ids, std::back_inserter(done), [&](const auto& id) { return Answers::Settle(call, id); });
    return done;
}

User UpdateUser(Call& call, const JsonText& changes) {
    Player player = Players::Asking(call);
    const std::string before = player.user.usernameDisplay;
    ReadSettings(changes, player.user);
    if (player.user.usernameDisplay != before) {
        const std::string name = Accounts::CheckName(player.user.usernameDisplay);
        Accounts::CheckIsNotPassword(call, name);
        player = Players::Asking(call); // others may have gone on meanwhile
        ReadSettings(changes, player.user);
        player.user.usernameDisplay = name;
    }
    if (player.user.language.empty() || player.user.language.size() > 8)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    if (!player.IsGuest())
        player.user.username = player.user.usernameDisplay;
    Players::Save(call, player);
    return player.user;
}

bool UnlinkEthAddress(Call& call) {
    Player player = Players::Asking(call);
    player.user.ethAddress.clear();
    Players::Save(call, player);
    return true;
}

} // namespace

void AddAccountCalls(Router& router) {
    router.Add("PUT /users/changeEmail", Access::Player, ChangeEmail, Keep::ForRepeats);
    router.Add("PUT /users/changePassword", Access::Player, ChangePassword, Keep::ForRepeats);
    router.Add("POST /users/deleteAccount", Access::Player, DeleteAccount, Keep::ForRepeats);
    router.Add("GET /users", Access::Player, GetUser);
    router.Add("POST /requests/settle", Access::Player, SettleRequests);
    router.Add("PUT /users", Access::Player, UpdateUser);
    router.Add("PUT /users/unlinkEthAddress", Access::Player, UnlinkEthAddress);
}

} // namespace warren
