#include "backend/records/Progress.h"
#include "server/CampaignProgress.h"
#include "server/LevelRecords.h"
#include "server/PackPresents.h"
#include "server/Players.h"
#include "server/Published.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <memory>
#include <set>

namespace warren {

namespace {

// Sums up the progress of parts, such as the levels of a pack. The whole has the lowest state of its parts.
class Total {
public:
    void Add(const ContentProgress& part) {
        _state = _isEmpty ? part.progressState : std::min(_state, part.progressState);
        _isEmpty = false;
        _gold += part.goldFoundCount;
        _completedLevels += part.completedLevelsCount;
    }

    void Store(ContentProgress& whole) const {
        whole.progressState = _state;
        whole.goldFoundCount = _gold;
        whole.completedLevelsCount = _completedLevels;
    }

private:
    ProgressState _state = ProgressState::None;
    bool _isEmpty = true;
    int32_t _gold = 0;
    int32_t _completedLevels = 0;
};

class PlayerProgress {
public:
    explicit PlayerProgress(const Call& call)
        : campaign(call.published.TheCampaign()), _userId(call.userId),
          _levelDataById(LevelRecords::AllOfPlayer(call.data, call.userId)) {
        Rows rows = call.data.Select("SELECT id FROM claims WHERE user = ?", call.userId);
        while (rows.Next())
            _claims.insert(rows.Text(0));
    }

    const std::shared_ptr<const Campaign> campaign;

    LevelPackProgress OfLevelPack(const std::string& id) const {
        const LevelPackIndex& pack = Known(campaign->levelPackById, id);
        LevelPackProgress progress;
        progress.id = id;
        progress.name = pack.name;
        Total total;
        for (const std::string& levelId : pack.levels) {
            LevelProgress& level = progress.levelProgressById[levelId];
            level = OfLevel(levelId);
            total.Add(level);
        }
        total.Store(progress);
        // A completed pack stays complete, even if administrators add levels later.
        const std::string present = PackPresents::IdOf(_userId, id);
        if (const auto claim = _claims.lower_bound(present); claim != _claims.end() && claim->starts_with(present))
            progress.progressState = std::max(progress.progressState, ProgressState::Completed);
        return progress;
    }

    RealmProgress OfRealm(const std::string& id) const {
        const RealmIndex& realm = Known(campaign->realmById, id);
        RealmProgress progress;
        progress.id = id;
        progress.name = realm.name;
        Total total;
        for (const std::string& packId : realm.levelPacks) {
            const LevelPackProgress pack = OfLevelPack(packId);
            progress.levelPacksProgress.push_back(pack.progressState);
            total.Add(pack);
        }
        total.Store(progress);
        return progress;
    }

private:
    template<class Index> static const Index& Known(const OrderedMap<Index>& indexById, const std::string& id) {
        const Index* index = indexById.Find(id);
        if (!index)
            throw Refusal{404, "Errors/LEVEL_REMOVED"};
        return *index;
    }

    LevelProgress OfLevel(const std::string& id) const {
        LevelProgress progress;
        progress.id = id;
        if (const UserLevelData* data = _levelDataById.Find(id)) {
            progress.wasPlayed = true;
            progress.goldFoundCount = LevelRecords::CountGold(*data);
            if (progress.goldFoundCount == LevelRecords::GoldPieces)
                progress.progressState = ProgressState::GoldCompleted;
            else if (data->IsDone())
                progress.progressState = ProgressState::Completed;
            progress.completedLevelsCount = progress.progressState == ProgressState::None ? 0 : 1;
        }
        return progress;
    }

    std::string _userId;
    OrderedMap<UserLevelData> _levelDataById;
    std::set<std::string> _claims;
};

GetKingdomProgressResponse GetKingdomProgress(Call& call) {
    const PlayerProgress player(call);
    const KingdomIndex& kingdom = player.campaign->kingdom;
    if (call.arguments[0] != kingdom.id)
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    GetKingdomProgressResponse response;
    response.kingdomProgress.id = kingdom.id;
    response.kingdomProgress.name = kingdom.name;
    const std::string last = Players::LoadCaller(call).memory.lastKingdomLevel;
    Total total;
    for (const std::string& realmId : kingdom.realms) {
        const RealmProgress realm = player.OfRealm(realmId);
        if (realmId != CommunityRealmId)
            total.Add(realm);
        if (player.campaign->IsInRealm(last, realmId) && realm.progressState < ProgressState::Completed)
            response.nextRealmId = realmId;
        response.realmProgressById[realmId] = realm;
    }
    total.Store(response.kingdomProgress);
    response.currentLevelId = CampaignProgress::CurrentLevel(call, *player.campaign, last);
    return response;
}

// Adds the rewards for completing the pack, or a preview if the pack isn't complete yet. Unclaimed rewards stay
// available.
void AddRewards(const Call& call, LevelPackProgress& pack) {
    if (pack.progressState == ProgressState::None)
        pack.promised = PackPresents::Promised(call.data, pack.id);
    else
        pack.rewards = PackPresents::Find(call, pack.id);
}

GetRealmProgressResponse GetRealmProgress(Call& call) {
    const PlayerProgress player(call);
    GetRealmProgressResponse response{.realmProgress = player.OfRealm(call.arguments[0]), .levelPackProgressById = {}};
    for (const std::string& packId : player.campaign->realmById.Find(call.arguments[0])->levelPacks) {
        LevelPackProgress& pack = response.levelPackProgressById[packId];
        pack = player.OfLevelPack(packId);
        AddRewards(call, pack);
    }
    return response;
}

GetKingdomLevelPackProgressResponse GetLevelPackProgress(Call& call) {
    GetKingdomLevelPackProgressResponse response{PlayerProgress(call).OfLevelPack(call.arguments[0])};
    AddRewards(call, response.levelPackProgress);
    return response;
}

} // namespace

void AddProgressCalls(Router& router) {
    router.Add("GET /kingdoms/{kingdom}/progress", Access::Player, GetKingdomProgress);
    router.Add("GET /realms/v2/{realm}/progress", Access::Player, GetRealmProgress);
    router.Add("GET /levelPacks/v2/{levelPack}/progress", Access::Player, GetLevelPackProgress);
}

} // namespace warren
