#include "server/Adventure.h"

#include "server/LevelRecords.h"
#include "server/Published.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace warren::Adventure {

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

void GoOnNextTime(const Call& call, Player& player) {
    const bool hasWonAll = NewLevelAfter(call, *call.published.TheCampaign(), {}).empty();
    Players::RememberActivity(player, hasWonAll ? "communityPlay" : "kingdomPlay");
}

} // namespace warren::Adventure
