#include "backend/records/PlayLevel.h"
#include "server/CampaignProgress.h"
#include "server/Encounters.h"
#include "server/LevelDrops.h"
#include "server/LevelRecords.h"
#include "server/Players.h"
#include "server/Plays.h"
#include "server/Published.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <memory>
#include <optional>
#include <utility>

namespace warren {

namespace {

PlayLevelResponse PlayKingdomLobby(Call& call) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    if (call.arguments[0] != campaign->kingdom.id)
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    if (!call.userId.empty()) {
        Player player = Players::LoadCaller(call);
        Players::RememberActivity(player, "kingdomLobby");
        Players::Save(call, player);
    }
    return LevelRecords::Play(call, campaign->kingdom.level);
}

PlayLevelResponse EnterRealm(Call& call, const std::string& realmId) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    const RealmIndex* realm = campaign->OpenRealm(realmId);
    if (!realm)
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    Player player = Players::LoadCaller(call);
    player.memory.lastRealm = realmId;
    Players::RememberActivity(player, "realmLobby");
    Players::Save(call, player);
    return LevelRecords::Play(call, realm->level);
}

PlayLevelResponse PlayRealmLobby(Call& call) {
    return EnterRealm(call, call.arguments[0]);
}

PlayLevelResponse ResumeRealmLobby(Call& call) {
    const std::shared_ptr<const Campaign> campaign = call.published.TheCampaign();
    const std::string last = Players::LoadCaller(call).memory.lastRealm;
    // Empty if administrators have unpublished all realms.
    const std::vector<std::string>& realms = campaign->kingdom.realms;
    return EnterRealm(call, campaign->OpenRealm(last) || realms.empty() ? last : realms.front());
}

// Uses up one of the player's plays. Costs nothing if the player has finished no round in this level since the last
// payment: the response may have got lost, or the player only looked at the level.
void TakePlay(const Call& call, Player& player, const UserLevelData& record) {
    const bool isPaid = record.wonAt.empty() && call.data.Run("UPDATE userLevelData SET playsWhenPaid = ?2 "
                                                              "WHERE id = ?1 AND playsWhenPaid IS NOT ?2",
                                                              record.id, record.plays) == 0;
    if (!isPaid)
        Plays::Take(player, record);
}

PlayLevelResponse EnterKingdomLevel(Call& call, const std::string& levelId) {
    Player player = Players::LoadCaller(call);
    std::optional<Encounter> encounter = Encounters::Meet(call, player, levelId);
    PlayLevelResponse response = LevelRecords::Play(call, levelId);
    LevelDrops::RemoveUnavailableReward(call, response);
    response.encounter = encounter ? std::move(encounter) : Encounters::MeetAgain(call, player, response);
    TakePlay(call, player, *response.userLevelData);
    player.memory.lastKingdomLevel = levelId;
    Players::RememberActivity(player, "kingdomPlay");
    Players::Save(call, player);
    return response;
}

PlayLevelResponse PlayKingdomLevel(Call& call) {
    const std::string& levelId = call.arguments[0];
    if (!call.published.TheCampaign()->PackOf(levelId))
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    return EnterKingdomLevel(call, levelId);
}

PlayLevelResponse ResumeKingdomLevel(Call& call) {
    Player player = Players::LoadCaller(call);
    const std::string& last = player.memory.lastKingdomLevel;
    const std::string current = CampaignProgress::CurrentLevel(call, *call.published.TheCampaign(), last);
    if (!last.empty() && current != last)
        return EnterKingdomLevel(call, current);
    PlayLevelResponse response = LevelRecords::Play(call, current);
    response.encounter = Encounters::MeetAgain(call, player, response);
    LevelDrops::RemoveUnavailableReward(call, response);
    if (!player.appData.lastActivityDeepLink.ends_with("kingdomPlay")) { // saves the player only if something changes
        Players::RememberActivity(player, "kingdomPlay");
        Players::Save(call, player);
    }
    return response;
}

} // namespace

void AddPlayCalls(Router& router) {
    router.Add("GET /levels/{level}/kingdomPlay", Access::Player, PlayKingdomLevel);
    router.Add("GET /levels/resumeKingdomPlay", Access::Player, ResumeKingdomLevel);
    router.Add("GET /kingdoms/{kingdom}/lobbyPlay", Access::Public, PlayKingdomLobby);
    router.Add("GET /realms/{realm}/lobbyPlay", Access::Player, PlayRealmLobby);
    router.Add("GET /realms/resumeLobbyPlay", Access::Player, ResumeRealmLobby);
}

} // namespace warren
