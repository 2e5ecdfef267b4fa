#include "server/Adventure.h"

#include "server/LevelRecords.h"

namespace warren::Adventure {

std::string NewLevelAfter(const Call& call, const Campaign& campaign, std::string_view levelId) {
    const OrderedMap<UserLevelData> records = LevelRecords::AllOfPlayer(call.data, call.userId);
    bool isBehind = levelId.empty();
    for (const std::string& realmId : campaign.kingdom.realms) {
        for (const std::string& next : campaign.realmById.Find(realmId)->levels) {
            const UserLevelData* record = records.Find(next);
            if (isBehind && (!record || (record->wonAt.empty() && record->skippedAt.empty())))
                return next;
            isBehind |= next == levelId;
        }
    }
    return {};
}

void GoOnNextTime(const Call& call, Player& player) {
    const bool hasWonAll = NewLevelAfter(call, Campaign(call.data), {}).empty();
    Players::RememberActivity(player, hasWonAll ? "communityPlay" : "kingdomPlay");
}

} // namespace warren::Adventure
