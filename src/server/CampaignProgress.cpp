#include "server/CampaignProgress.h"

#include "server/LevelRecords.h"
#include "server/Published.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace warren::CampaignProgress {

namespace {

bool HasWon(const Call& call, const std::string& levelId) {
    return call.data
        .Select("SELECT 1 FROM userLevelData WHERE user = ? AND level = ? AND json ->> 'wonAt' IS NOT NULL",
                call.userId, levelId)
        .Next();
}

} // namespace

std::string NewLevelAfter(const Call& call, const Campaign& campaign, std::string_view levelId) {
    const auto holdsLevel = [&](const std::string& realmId) { return campaign.IsInRealm(levelId, realmId); };
    std::vector<std::string> realms = campaign.kingdom.realms;
    std::ranges::stable_partition(realms, holdsLevel);

    std::vector<std::string> way;
    if (const LevelPackIndex* pack = campaign.PackOf(levelId))
        way.assign(std::ranges::find(pack->levels, levelId) + 1, pack->levels.end());
    for (const std::string& realmId : realms)
        std::ranges::copy(campaign.realmById.Find(realmId)->levels, std::back_inserter(way));

    const OrderedMap<UserLevelData> records = LevelRecords::AllOfPlayer(call.data, call.userId);
    const auto next = std::ranges::find_if(way, [&records](const std::string& id) {
        const UserLevelData* record = records.Find(id);
        return !record || !record->IsDone();
    });
    return next == way.end() ? std::string() : *next;
}

std::string CurrentLevel(const Call& call, const Campaign& campaign, const std::string& lastLevel) {
    if (HasWon(call, lastLevel)) {
        if (std::string next = NewLevelAfter(call, campaign, lastLevel); !next.empty())
            return next;
    }
    return campaign.PackOf(lastLevel) ? lastLevel : campaign.FirstLevel();
}

void ContinueInKingdomNextTime(const Call& call, Player& player) {
    const bool hasWonAll = NewLevelAfter(call, *call.published.TheCampaign(), {}).empty();
    Players::RememberActivity(player, hasWonAll ? "communityPlay" : "kingdomPlay");
}

} // namespace warren::CampaignProgress
