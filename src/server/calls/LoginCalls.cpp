#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "server/LevelUps.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Plays.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/calls/Calls.h"

#include <utility>

namespace warren {

namespace {

// Gives the player the gold and presents that exceeded the limit of an earlier day.
void GiveOwedRewards(Call& call, Player& player) {
    Plays::PayGold(player, 0);
    if (player.memory.levelUpOwed > 0)
        LevelUps::GivePresents(call, player);
    Players::Save(call, player);
}

ZBPLoginResponse CompleteLogin(Call& call, Player player, UserDevice device) {
    constexpr int64_t MostDevices = 20; // per player
    constexpr int64_t MostAppSessions = 20;
    call.userId = player.user.id;
    player.appData.sessionCount++;
    GiveOwedRewards(call, player);

    const std::string token = Secrets::Hash(device.token);
    device.token.clear();
    call.data.Run("INSERT INTO devices (token, user, json) VALUES (?1, ?2, ?3) "
                  "ON CONFLICT DO UPDATE SET user = ?2, json = ?3",
                  token, player.user.id, ToJson(device));
    call.data.Run("DELETE FROM devices WHERE token IN (SELECT token FROM devices WHERE user = ?1 AND token <> ?2 "
                  "LIMIT -1 OFFSET ?3)",
                  player.user.id, token, MostDevices - 1);

    UserAppSession session;
    session.id = Secrets::NewId();
    session.user = player.user.id;
    call.data.Run("INSERT INTO appSessions (id, user, json) VALUES (?, ?, ?)", session.id, session.user,
                  ToJson(session));
    call.data.Run("DELETE FROM appSessions WHERE user = ?1 AND rowid <= "
                  "(SELECT rowid FROM appSessions WHERE user = ?1 ORDER BY rowid DESC LIMIT 1 OFFSET ?2)",
                  session.user, MostAppSessions);

    call.newCookie = Sessions::Begin(call.data, player.user.id, token);
    return {.user = player.user,
            .userData = player.data,
            .userAppData = player.appData,
            .updatedToken = {},
            .userAppSession = session.id};
}

ZBPLoginResponse LogIn(Call& call, const LoginRequest& request) {
    if (request.device.token.empty())
        throw Refusal{400, "Errors/BAD_REQUEST"};
    const std::string id = Passwords::FindAccount(call, Players::StoredEmail(request.email), request.password);
    if (id.empty())
        throw Refusal{400, Passwords::Wrong};
    Passwords::RememberDevice(call, id);
    return CompleteLogin(call, Players::Load(call, id), request.device);
}

// Finds a guest by the device token. Empty if the device is new.
std::string FindGuest(const Call& call, const std::string& deviceToken) {
    Rows rows = call.data.Select("SELECT id FROM users WHERE deviceToken = ?", Secrets::Hash(deviceToken));
    return rows.Next() ? rows.Text(0) : std::string();
}

ZBPLoginResponse LogInAsGuest(Call& call, const LoginRequest& request) {
    constexpr size_t ShortestDeviceToken = 16;
    const std::string& token = request.device.token;
    if (token.size() < ShortestDeviceToken)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    const std::string id = FindGuest(call, token);
    return CompleteLogin(call, id.empty() ? Players::CreateGuest(call, token) : Players::Load(call, id),
                         request.device);
}

// Succeeds even if the session doesn't exist any more. Otherwise the client would try to log out again.
bool LogOut(Call& call) {
    Sessions::End(call.data, call.request);
    return true;
}

// Returns the same data as a login. Needed if the game stays open for days, or the player also uses another device.
ZBPLoginResponse GetAccount(Call& call) {
    Player player = Players::LoadCaller(call);
    if (player.memory.findsUnpaid > 0 || player.memory.levelUpOwed > 0)
        GiveOwedRewards(call, player);
    return {.user = player.user,
            .userData = player.data,
            .userAppData = player.appData,
            .updatedToken = {},
            .userAppSession = {}};
}

} // namespace

void AddLoginCalls(Router& router) {
    router.Add("POST /users/login/v2", Access::Public, LogIn);
    router.Add("POST /users/login/v2/guest", Access::Public, LogInAsGuest);
    router.Add("GET /users/logout", Access::Public, LogOut);
    router.Add("GET /users/account", Access::Player, GetAccount);
}

} // namespace warren
