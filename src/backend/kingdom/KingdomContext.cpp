/*
 * Holds the player's progress in realms, level packs and levels, and works out names, order and
 * what comes next. The index tables describe how the kingdom is built and are only read here,
 * while the `Store` methods fill the progress maps from responses. Lookups join the two by id. An
 * unknown id leads to an empty string or a fresh placeholder, not to an error. `EnterLevelPack`
 * selects the current pack and realm, and must come before `UpdateLevelProgress`, which looks for
 * the level in that pack.
 */
#include "backend/kingdom/KingdomContext.h"

#include "backend/PlayersLanguage.h"
#include "engine/PerGame.h"

#include <algorithm>
#include <vector>

namespace warren {

namespace {

// The number of pack states in the placeholder for a realm without known progress.
constexpr size_t UsualPackCount = 3;

bool Contains(const std::vector<std::string>& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

// Returns the first id whose entry matches.
template<class Index, class Holds> std::string FirstThat(const OrderedMap<Index>& indexById, Holds holds) {
    // Goes through the entries in the map's order, so the first match wins if an id is listed
    // twice.
    for (const auto& [id, index] : indexById) {
        if (holds(index))
            return id;
    }
    return {};
}

std::string FirstOf(const std::vector<std::string>& ids) {
    return ids.empty() ? std::string() : ids.front();
}

// Returns the id that follows `id` in the list. Empty if `id` is the last, or isn't in the list.
std::string After(const std::vector<std::string>& ids, std::string_view id) {
    const auto found = std::ranges::find(ids, id);
    return found == ids.end() || found + 1 == ids.end() ? std::string() : *(found + 1);
}

template<class Index> std::string NameOf(const OrderedMap<Index>& indexById, std::string_view id) {
    const Index* index = indexById.Find(id);
    return index ? index->name : std::string();
}

// The English text is both the key of the term and the fallback while no terms are loaded.
std::string ComingSoon() {
    constexpr std::string_view Term = "Coming Soon!";
    const Terms* terms = ServerContext::Instance().terms;
    return std::string(terms ? terms->Get(Term) : Term);
}

// Tells whether the player has achieved anything in the realm yet. One completed pack is enough.
bool HasGoldOrGem(const RealmProgress& realm) {
    return realm.goldFoundCount > 0 ||
           std::ranges::any_of(realm.levelPacksProgress, ProgressStateExtensions::IsComplete);
}

// Returns " I" and " II" for the first two packs, and " III" for all others.
std::string Numeral(const RealmIndex& realm, std::string_view packId) {
    // Both callers find the realm through the pack, so the pack is always in this list.
    const auto position = std::ranges::find(realm.levelPacks, packId) - realm.levelPacks.begin();
    return position == 0 ? " I" : position == 1 ? " II" : " III";
}

} // namespace

KingdomContext& KingdomContext::Instance() {
    static PerGame<KingdomContext> context;
    return *context;
}

// Forgets the progress but keeps the index tables, so names and order still work afterwards.
void KingdomContext::Reset() {
    realmProgressById.Clear();
    levelPackProgressById.Clear();
    kingdomProgress.reset();
    nextRealmId.clear();
    realmProgress.reset();
    levelPackProgress.reset();
    levelProgress.reset();
    lastRealmIdUnlockedThisSession.clear();
    lastPackIdWonThisSession.clear();
}

// Replaces the progress of all realms, so a realm missing from the response becomes unknown. New
// objects are created, and the current `realmProgress` keeps pointing to its earlier one.
void KingdomContext::Store(const GetKingdomProgressResponse& progress) {
    kingdomProgress = std::make_shared<KingdomProgress>(progress.kingdomProgress);
    nextRealmId = progress.nextRealmId;
    realmProgressById.Clear();
    for (const auto& [realmId, realm] : progress.realmProgressById)
        realmProgressById[realmId] = std::make_shared<RealmProgress>(realm);
}

// Updates one realm and the packs in the response, and leaves the others alone. Each pack goes
// through the `Store` for packs, which notices new gems.
void KingdomContext::Store(const GetRealmProgressResponse& progress) {
    realmProgressById[progress.realmProgress.id] = std::make_shared<RealmProgress>(progress.realmProgress);
    for (const auto& [packId, pack] : progress.levelPackProgressById)
        Store(pack);
}

// Stores the progress of a pack. If the pack's state has improved, a lobby shows its new gem. If the pack's earlier
// state is unknown, no lobby shows a new gem, because the player may have won it long ago.
void KingdomContext::Store(const LevelPackProgress& progress) {
    // A reference into the map, null for a pack seen for the first time. The states must be
    // compared before the new progress overwrites the old one. From `Completed` to `GoldCompleted`
    // counts as an improvement, which relies on better states having higher values.
    std::shared_ptr<LevelPackProgress>& known = levelPackProgressById[progress.id];
    if (known && progress.progressState > known->progressState)
        lastPackIdWonThisSession = progress.id;
    known = std::make_shared<LevelPackProgress>(progress);
}

// Changes the stored packs in place, so everyone who shares them sees that nothing is left to
// claim. The ids are those of inventory items, and rewards without an item are skipped.
void KingdomContext::OnRewardsClaimed(const std::vector<std::string>& rewardIds) {
    for (const auto& [packId, pack] : levelPackProgressById) {
        for (InventoryRewards::Reward& reward : pack->rewards) {
            if (reward.inventoryItem && Contains(rewardIds, reward.inventoryItem->id))
                reward.inventoryItem->claimableUses = 0;
        }
    }
}

// Uses the current realm if there is one. Otherwise it derives the realm from the current pack,
// then from the current level, and is empty without any of them.
std::string KingdomContext::RealmId() const {
    if (realmProgress)
        return realmProgress->id;
    if (levelPackProgress)
        return GetRealmIdForLevelPackId(levelPackProgress->id);
    return levelProgress ? GetRealmIdForLevelId(levelProgress->id) : std::string();
}

// Never returns null. Known progress is the shared object itself, but a placeholder isn't stored,
// so changes to it are lost.
std::shared_ptr<RealmProgress> KingdomContext::GetRealmProgress(std::string_view realmId) const {
    if (const auto* known = realmProgressById.Find(realmId))
        return *known;
    auto progress = std::make_shared<RealmProgress>();
    progress->id = realmId;
    progress->name = NameOf(realmIndexById, realmId);
    // With an empty list, a check that all packs are complete would succeed, and
    // `GetFirstIncompleteRealmId` would skip the unknown realm.
    progress->levelPacksProgress.resize(UsualPackCount);
    return progress;
}

std::shared_ptr<LevelPackProgress> KingdomContext::GetLevelPackProgress(std::string_view packId) const {
    if (const auto* known = levelPackProgressById.Find(packId))
        return *known;
    auto progress = std::make_shared<LevelPackProgress>();
    progress->id = packId;
    progress->name = NameOf(levelPackIndexById, packId);
    return progress;
}

// Accepts a null pack and then returns a placeholder.
std::shared_ptr<LevelProgress> KingdomContext::GetLevelProgress(const std::shared_ptr<LevelPackProgress>& pack,
                                                                std::string_view levelId) const {
    // The result points into the pack's own map. It stays valid after `Store` replaces the pack,
    // but then still shows the old progress.
    if (LevelProgress* known = pack ? pack->levelProgressById.Find(levelId) : nullptr)
        return {pack, known}; // shares ownership of the whole pack
    auto progress = std::make_shared<LevelProgress>();
    progress->id = levelId;
    progress->name = GetNameForLevelId(levelId);
    return progress;
}

void KingdomContext::EnterLevelPack(std::string_view packId) {
    levelPackProgress = GetLevelPackProgress(packId);
    const std::string realmId = GetRealmIdForLevelPackId(packId);
    // Keeps the current object while the player stays in the same realm. The current level isn't
    // changed here.
    if (!realmProgress || realmProgress->id != realmId)
        realmProgress = GetRealmProgress(realmId);
}

// If the level isn't in the current pack's progress, the result is a placeholder without progress.
void KingdomContext::UpdateLevelProgress(std::string_view levelId) {
    levelProgress = GetLevelProgress(levelPackProgress, levelId);
}

// Finds the pack through the index, so unlike `UpdateLevelProgress` it doesn't depend on the
// current pack.
std::shared_ptr<LevelProgress> KingdomContext::GetLevelProgress(std::string_view levelId) const {
    return GetLevelProgress(GetLevelPackProgress(GetLevelPackIdForLevelId(levelId)), levelId);
}

bool KingdomContext::IsLevelOpen(std::string_view levelId) const {
    const LevelPackIndex* pack = levelPackIndexById.Find(GetLevelPackIdForLevelId(levelId));
    const auto isWon = [this](std::string_view id) {
        return ProgressStateExtensions::IsComplete(GetLevelProgress(id)->progressState);
    };
    // In a pack with levels A, B and C, winning A opens B, but C stays closed unless it was
    // already played or won. The test for the first level must come first, because the last test
    // reads the level before this one. The level is certain to be in the list, as the pack was
    // found through it.
    return pack && (levelId == pack->levels.front() || GetLevelProgress(levelId)->wasPlayed || isWon(levelId) ||
                    isWon(*(std::ranges::find(pack->levels, levelId) - 1)));
}

std::string KingdomContext::GetRealmIdForLevelPackId(std::string_view packId) const {
    return FirstThat(realmIndexById, [packId](const RealmIndex& realm) { return Contains(realm.levelPacks, packId); });
}

// A realm owns the levels in its list and also its own `level`. The check for an empty id keeps
// realms without such a level from matching it.
std::string KingdomContext::GetRealmIdForLevelId(std::string_view levelId) const {
    return FirstThat(realmIndexById, [levelId](const RealmIndex& realm) {
        return (!levelId.empty() && realm.level == levelId) || Contains(realm.levels, levelId);
    });
}

std::string KingdomContext::GetLevelPackIdForLevelId(std::string_view levelId) const {
    return FirstThat(levelPackIndexById,
                     [levelId](const LevelPackIndex& pack) { return Contains(pack.levels, levelId); });
}

// A realm that is in the index but not listed in the kingdom doesn't count.
bool KingdomContext::HasLevel(std::string_view levelId) const {
    return Contains(kingdomIndex.realms, GetRealmIdForLevelId(levelId));
}

// Counts across realms in the kingdom's order. With the levels A and B in one realm and C and D in
// the next, D gives 3. The result is 0 for the first level, and also for one that isn't in the
// lists.
size_t KingdomContext::CountLevelsBefore(std::string_view levelId) const {
    size_t count = 0;
    for (const std::string& realmId : kingdomIndex.realms) {
        const RealmIndex* realm = realmIndexById.Find(realmId);
        for (const std::string& id : realm ? realm->levels : std::vector<std::string>()) {
            if (id == levelId)
                return count;
            ++count;
        }
    }
    return 0;
}

std::string KingdomContext::GetRealmIdAfter(std::string_view realmId) const {
    // For an unknown realm, returns the first one.
    return Contains(kingdomIndex.realms, realmId) ? After(kingdomIndex.realms, realmId) : FirstOf(kingdomIndex.realms);
}

// Returns the next realm only while it is newly opened: the given realm is complete, and the next
// one has neither gold nor a completed pack. Once the player achieves something there, the result
// is empty.
std::string KingdomContext::GetRealmIdOpenedBy(std::string_view realmId) const {
    const std::string next = GetRealmIdAfter(realmId);
    const bool isOpened = !next.empty() && next != CommunityRealmId &&
                          ProgressStateExtensions::IsComplete(GetRealmProgress(realmId)->progressState) &&
                          !HasGoldOrGem(*GetRealmProgress(next));
    return isOpened ? next : std::string();
}

// Continues in the next realm after the last pack. If realm 1 has the packs P and Q and realm 2
// has R, then P leads to Q, Q to R, and R to nothing. The community realm is never entered this
// way.
std::string KingdomContext::GetLevelPackIdAfter(std::string_view packId) const {
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelPackId(packId));
    if (!realm)
        return {};
    std::string next = After(realm->levelPacks, packId);
    if (!next.empty())
        return next;
    const std::string realmIdAfter = GetRealmIdAfter(realm->id);
    const RealmIndex* nextRealm = realmIndexById.Find(realmIdAfter);
    return nextRealm && realmIdAfter != CommunityRealmId ? FirstOf(nextRealm->levelPacks) : std::string();
}

std::string KingdomContext::GetLevelIdInPackAfter(std::string_view levelId) const {
    const LevelPackIndex* pack = levelPackIndexById.Find(GetLevelPackIdForLevelId(levelId));
    return pack ? After(pack->levels, levelId) : std::string();
}

// Inside a pack, this is simply the following level, even if it is already complete. After the
// last level, it is the first incomplete one of the next pack, or that pack's first level if all
// are complete.
std::string KingdomContext::GetLevelIdAfter(std::string_view levelId) const {
    std::string next = GetLevelIdInPackAfter(levelId);
    return next.empty() ? GetFirstIncompleteLevelIdInPack(GetLevelPackIdAfter(GetLevelPackIdForLevelId(levelId)))
                        : next;
}

// Realms without known progress count as incomplete because of their placeholder. Empty if all
// realms but the community realm are complete.
std::string KingdomContext::GetFirstIncompleteRealmId() const {
    const auto next = std::ranges::find_if(kingdomIndex.realms, [this](const std::string& realmId) {
        return realmId != CommunityRealmId &&
               !std::ranges::all_of(GetRealmProgress(realmId)->levelPacksProgress, ProgressStateExtensions::IsComplete);
    });
    return next == kingdomIndex.realms.end() ? std::string() : *next;
}

// Prefers the realm named by the backend, and works it out locally if there is none, such as after
// `Reset`.
std::string KingdomContext::GetNextRealmId() const {
    return nextRealmId.empty() ? GetFirstIncompleteRealmId() : nextRealmId;
}

bool KingdomContext::IsLevelPackWon(std::string_view packId) const {
    const auto* progress = levelPackProgressById.Find(packId);
    const std::string left = GetFirstIncompleteLevelIdInPack(packId); // the first level if all are complete
    // If even the level returned as the first incomplete one is complete, then all are. With A won
    // and B not, the level is B and the pack isn't won. With both won, it is A and the pack is
    // won.
    return progress && ProgressStateExtensions::IsComplete(GetLevelProgress(*progress, left)->progressState);
}

// Judges packs by their stored levels, not by the realm's own pack states, so a pack without
// stored progress counts as incomplete.
std::string KingdomContext::GetFirstIncompleteLevelPackIdInRealm(std::string_view realmId) const {
    const RealmIndex* realm = realmIndexById.Find(realmId);
    if (!realm)
        return {};
    const auto left =
        std::ranges::find_if_not(realm->levelPacks, [this](const std::string& id) { return IsLevelPackWon(id); });
    return left == realm->levelPacks.end() ? std::string() : *left;
}

// Also returns the first level if nothing is known about the pack, or if all its levels are
// complete. Use `IsLevelPackWon` to tell these cases apart.
std::string KingdomContext::GetFirstIncompleteLevelIdInPack(std::string_view packId) const {
    const LevelPackIndex* pack = levelPackIndexById.Find(packId);
    if (!pack)
        return {};
    if (const auto* progress = levelPackProgressById.Find(packId)) {
        const auto isIncomplete = [&](const std::string& levelId) {
            return !ProgressStateExtensions::IsComplete(GetLevelProgress(*progress, levelId)->progressState);
        };
        const auto next = std::ranges::find_if(pack->levels, isIncomplete);
        if (next != pack->levels.end())
            return *next;
    }
    return FirstOf(pack->levels);
}

std::string KingdomContext::GetLastLevelIdInPack(std::string_view packId) const {
    const LevelPackIndex* pack = levelPackIndexById.Find(packId);
    // The check for an empty list is needed because `back()` is undefined on an empty vector.
    return pack && !pack->levels.empty() ? pack->levels.back() : std::string();
}

std::string KingdomContext::GetFirstKingdomLevelPackId() const {
    const RealmIndex* realm = realmIndexById.Find(FirstOf(kingdomIndex.realms));
    return realm ? FirstOf(realm->levelPacks) : std::string();
}

// Missing data anywhere on the way from realm to pack to level ends in an empty id.
std::string KingdomContext::GetFirstKingdomLevelId() const {
    const LevelPackIndex* pack = levelPackIndexById.Find(GetFirstKingdomLevelPackId());
    return pack ? FirstOf(pack->levels) : std::string();
}

std::string KingdomContext::GetNameForRealmId(std::string_view realmId) const {
    const RealmIndex* realm = realmIndexById.Find(realmId);
    return realm ? realm->name : ComingSoon();
}

std::string KingdomContext::GetDisplayNameForRealmId(std::string_view realmId, bool includeIndex) const {
    std::string name = InPlayersLanguage(GetNameForRealmId(realmId));
    const auto position = std::ranges::find(kingdomIndex.realms, realmId);
    // Realms outside the kingdom's list, the community realm, and realms that show the coming-soon
    // text get no number.
    if (!includeIndex || position == kingdomIndex.realms.end() || realmId == CommunityRealmId || name == ComingSoon())
        return name;
    // Positions start at 0 but are shown from 1, so the third realm gets `3.` before its name. The
    // no-break space keeps number and name on one line.
    return std::to_string(position - kingdomIndex.realms.begin() + 1) + ".\u00a0" + name;
}

std::string KingdomContext::GetNameForLevelPackId(std::string_view packId) const {
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelPackId(packId));
    return realm ? realm->name + Numeral(*realm, packId) : std::string();
}

std::string KingdomContext::GetDisplayNameForLevelPackId(std::string_view packId) const {
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelPackId(packId));
    // Only the realm's name is translated, and the numeral is added afterwards. An unknown pack
    // gets a visible text here, but an empty name in `GetNameForLevelPackId`.
    return realm ? InPlayersLanguage(realm->name) + Numeral(*realm, packId) : "Unlinked";
}

std::string KingdomContext::GetNameForLevelId(std::string_view levelId) const {
    const LevelNameIndex* level = levelIndexById.Find(levelId);
    return level ? level->name : std::string();
}

std::string KingdomContext::GetDisplayNameForLevel(std::string_view levelId, const std::string& ownName) const {
    // The name in the index has priority over the realm's name. `ownName` is used only for a level
    // that neither the index nor a realm knows, and it isn't translated.
    if (const LevelNameIndex* level = levelIndexById.Find(levelId))
        return InPlayersLanguage(level->name);
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelId(levelId)); // not null for a realm's lobby
    return realm ? InPlayersLanguage(realm->name) : ownName;
}

// The views point to string literals, so they stay valid. A value outside the enum gives an empty
// name.
std::string_view ProgressStateExtensions::PortalGemStartAnimationName(ProgressState state) {
    switch (state) {
    case ProgressState::None:
        return "start_off";
    case ProgressState::Completed:
        return "start_on";
    case ProgressState::GoldCompleted:
        return "start_on_gold";
    }
    return {};
}

} // namespace warren
