/*
 * Finds the next unfinished level and asks the backend only as far as it has to. NewLevelAfter
 * first trusts the progress in KingdomContext, then learns that of the realm, and at last that of
 * the kingdom and its first incomplete realm. A request that fails or takes too long isn't
 * reported; the answer then rests on what is known.
 */
#include "app/ways/WayOn.h"

#include "backend/InTime.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "shell/App.h"

namespace warren {

namespace {

// False can also mean unknown: without progress for the level's pack, nothing is said about the
// level.
bool IsKnownToBeNew(std::string_view levelId) {
    const KingdomContext& context = KingdomContext::Instance();
    return context.levelPackProgressById.Find(context.GetLevelPackIdForLevelId(levelId)) &&
           !ProgressStateExtensions::IsComplete(context.GetLevelProgress(levelId)->progressState);
}

Task<bool> LearnOfRealm(Component& player, std::string realmId) {
    auto& realms = AppOf(player).Client<RemoteRealmManager>();
    co_return (co_await InTimeOrNot(realms, realms.GetRealmProgress(realmId, &player))).success.has_value();
}

Task<bool> LearnOfKingdom(Component& player) {
    auto& kingdom = AppOf(player).Client<RemoteKingdomManager>();
    co_return (co_await InTimeOrNot(kingdom, kingdom.GetKingdomProgress(&player))).success.has_value();
}

} // namespace

Task<std::string> WayOn::NewLevelAfter(Component& player, std::string levelId) {
    const KingdomContext& context = KingdomContext::Instance();
    std::string next = context.GetNewLevelIdAfter(levelId);
    if (IsKnownToBeNew(next))
        co_return next;
    if (co_await LearnOfRealm(player, context.GetRealmIdForLevelId(levelId))) {
        next = context.GetNewLevelIdAfter(levelId);
        if (IsKnownToBeNew(next))
            co_return next;
        if (co_await LearnOfKingdom(player) && !context.GetFirstIncompleteRealmId().empty())
            (void)co_await LearnOfRealm(player, context.GetFirstIncompleteRealmId());
    }
    // Computed afresh, because the requests above may have changed the progress or removed the
    // level.
    co_return context.HasLevel(levelId) ? context.GetNewLevelIdAfter(levelId) : std::string();
}

} // namespace warren
