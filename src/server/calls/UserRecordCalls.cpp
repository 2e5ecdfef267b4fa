/*
 * Returns a player's public profile and stores the settings, device data and session logs that
 * clients send. The updates share one pattern: load the stored record, merge the sent data into
 * it, check the limits and only then save. A refusal therefore leaves the stored record unchanged.
 */
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "server/Changes.h"
#include "server/LevelRecords.h"
#include "server/LevelUps.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace warren {

namespace {

constexpr size_t MostTypes = 100;
constexpr size_t LongestTime = 40;
constexpr size_t MostEvents = 1000;
constexpr size_t MostScenes = 200;
constexpr size_t MostSessionBytes = 512 << 10; // about twice the size of the longest log that the game sends

// Runs on the merged record, so switches stored earlier count as well. 100 types pass, 101 are
// refused.
void CheckSwitches(const OrderedMap<bool>& enabledByType) {
    if (enabledByType.Size() > MostTypes)
        throw Refusal{400, "Errors/BAD_REQUEST"};
}

// Returns a player's public data.
GetProfileResponse GetProfile(Call& call) {
    const Player player = Players::Load(call, call.arguments[0]);
    GetProfileResponse response;
    response.user = Players::PublicView(call, player);
    response.userData.itemsCount = player.data.itemsCount;
    response.userData.followingCount = player.data.followingCount;
    response.userData.followersCount = player.data.followersCount;
    response.userData.equippedRabbit = player.data.equippedRabbit;
    // Lets through only the named field. Anything else in the app data stays private unless it is
    // added to this list.
    response.userAppData.text = OnlyNamed({ToJson(player.appData)}, {"publishedLevelsCount"});
    response.wonLevelsCount = LevelUps::WinsOf(call, player.user.id);
    // The level is derived from the number of wins, so that must be set first.
    response.level = LevelUps::After(response.wonLevelsCount);
    response.goldFoundCount = LevelRecords::CountGold(call.data, player.user.id);
    return response;
}

bool UpdateUserData(Call& call, const JsonText& changes) {
    Player player = Players::LoadCaller(call);
    ReadSettings(changes, player.data);
    CheckSwitches(player.data.notificationsEnabledByType);
    Players::Save(call, player);
    return true;
}

bool UpdateUserAppData(Call& call, const JsonText& changes) {
    Player player = Players::LoadCaller(call);
    ReadSettings(changes, player.appData);
    CheckSwitches(player.appData.notificationsEnabledByType);
    if (player.appData.createAccountModalDisplayedAt.size() > LongestTime)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    Players::Save(call, player);
    return true;
}

bool UpdateUserDevice(Call& call, const JsonText& changes) {
    // Devices are stored under the hash of their token, so the token from the request must be
    // hashed before the lookup.
    const std::string token = Secrets::Hash(call.request.deviceToken);
    Rows rows = call.data.Select("SELECT json FROM devices WHERE token = ? AND user = ?", token, call.userId);
    if (!rows.Next())
        throw Refusal{400, "Errors/BAD_REQUEST"};
    const auto device = FromStored<UserDevice>(rows.Text(0));
    UserDevice sent = device;
    ReadChanges(changes, sent);
    // Keeps a token sent by the client out of the stored JSON.
    sent.token.clear();
    call.data.Run("UPDATE devices SET json = ? WHERE token = ?", ToJson(sent), token);
    return true;
}

// Stores changes to the session's record. Clients also send them during a logout, so an unknown session is ignored: an
// error would prevent the logout.
bool UpdateUserAppSession(Call& call, const UserAppSession& sent) {
    // The session must also belong to the caller, so knowing an id isn't enough to change another
    // player's log.
    Rows rows =
        call.data.Select("SELECT json FROM appSessions WHERE id = ? AND user = ?", call.arguments[0], call.userId);
    if (!rows.Next())
        return true;
    auto session = FromStored<UserAppSession>(rows.Text(0));
    // With too many scenes, the earlier times are kept and the rest of the update is still stored.
    if (sent.timeBySceneName.Size() <= MostScenes)
        session.timeBySceneName = sent.timeBySceneName;
    // Log entries replace the stored ones, whereas events are appended, so clients should send
    // only new events.
    session.logEntries = sent.logEntries;
    std::copy(sent.events.begin(), sent.events.end(), std::back_inserter(session.events));
    // Drops the oldest events. With 990 stored and 30 sent, the first 20 of 1020 go.
    if (session.events.size() > MostEvents)
        session.events.erase(session.events.begin(), session.events.end() - MostEvents);
    // Measured after merging, because the stored events count towards the limit of 524,288 bytes,
    // too.
    const std::string json = ToJson(session);
    if (json.size() > MostSessionBytes)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    call.data.Run("UPDATE appSessions SET json = ? WHERE id = ?", json, session.id);
    return true;
}

} // namespace

void AddUserRecordCalls(Router& router) {
    router.Add("GET /userData/v2/profile/{user}", Access::Player, GetProfile);
    router.Add("PUT /userData", Access::Player, UpdateUserData);
    router.Add("PUT /userAppData", Access::Player, UpdateUserAppData);
    router.Add("PUT /userDevices", Access::Player, UpdateUserDevice);
    // The only call here with public access, so the handler itself matches the session with the
    // user.
    router.Add("PUT /userAppSessions/{session}", Access::Public, UpdateUserAppSession);
}

} // namespace warren
