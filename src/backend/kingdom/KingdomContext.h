#pragma once

#include "backend/records/Kingdom.h"
#include "backend/records/Progress.h"
#include "engine/OrderedMap.h"

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

// The kingdom (all levels that weren't built by players) and the player's progress in it. The backend clients for the
// kingdom keep it up to date. While the player plays, the game marks won levels here immediately, because the backend
// is only asked again later.
//
// An empty id, as argument or result, means "none".
class KingdomContext {
public:
    // The order of realms, packs and levels, from the reference data.
    KingdomIndex kingdomIndex;
    OrderedMap<RealmIndex> realmIndexById;
    OrderedMap<LevelPackIndex> levelPackIndexById;
    OrderedMap<LevelNameIndex> levelIndexById;

    // The latest progress from the backend. The current records below point to the same objects, so a change applies to
    // both.
    OrderedMap<std::shared_ptr<RealmProgress>> realmProgressById;
    OrderedMap<std::shared_ptr<LevelPackProgress>> levelPackProgressById;
    std::string nextRealmId; // the realm that the backend has chosen; may be empty (see GetNextRealmId)

    // The player's progress in the current kingdom, realm, pack and level. Each may be null.
    std::shared_ptr<KingdomProgress> kingdomProgress;
    std::shared_ptr<RealmProgress> realmProgress;
    std::shared_ptr<LevelPackProgress> levelPackProgress;
    std::shared_ptr<LevelProgress> levelProgress;

    // A realm that was unlocked in this session. Empty again once the kingdom's lobby has shown how the realm's wall
    // opens.
    std::string lastRealmIdUnlockedThisSession;
    // A pack that was completed in this session, or whose last gold was found. Both earn a new gem on a gate. Empty
    // again once a lobby has shown it.
    std::string lastPackIdWonThisSession;

    // Whether the last level was loaded from the program's own files, and the player was told that the backend can't be
    // reached.
    bool isPlayedWithoutBackend = false;

    static KingdomContext& Instance();

    // Clears all progress.
    void Reset();

    // Replaces the stored progress by the backend's response. The player stays in the current realm, pack and level.
    void Store(const GetKingdomProgressResponse& progress);
    void Store(const GetRealmProgressResponse& progress);
    void Store(const LevelPackProgress& progress);
    // Marks these rewards as claimed.
    void OnRewardsClaimed(const std::vector<std::string>& rewardIds);

    // The id of the realm where the player is.
    std::string RealmId() const;

    // Each of these functions returns an empty new record, which isn't stored, if the backend hasn't sent one.
    std::shared_ptr<RealmProgress> GetRealmProgress(std::string_view realmId) const;
    std::shared_ptr<LevelPackProgress> GetLevelPackProgress(std::string_view packId) const;
    std::shared_ptr<LevelProgress> GetLevelProgress(const std::shared_ptr<LevelPackProgress>& pack,
                                                    std::string_view levelId) const;
    std::shared_ptr<LevelProgress> GetLevelProgress(std::string_view levelId) const;
    // Makes this pack the current one, and its realm the current realm.
    void EnterLevelPack(std::string_view packId);
    // Makes this level of the current pack the current level.
    void UpdateLevelProgress(std::string_view levelId);
    // Whether the player may enter the level. True for the first level of a pack, for a level whose predecessor is won,
    // and for levels that the player has already played or won, because administrators may change the order later.
    bool IsLevelOpen(std::string_view levelId) const;

    std::string GetRealmIdForLevelPackId(std::string_view packId) const;
    std::string GetRealmIdForLevelId(std::string_view levelId) const; // accepts the id of a lobby, too
    std::string GetLevelPackIdForLevelId(std::string_view levelId) const;
    // Whether players can reach the level: it is published, and so are its pack and realm.
    bool HasLevel(std::string_view levelId) const;

    // The number of levels before this one in the whole campaign. 0 if the level isn't part of it.
    size_t CountLevelsBefore(std::string_view levelId) const;
    std::string GetRealmIdAfter(std::string_view realmId) const;
    // Returns the realm after the given one if the given realm is complete, and the player has won nothing in the next
    // realm yet. Otherwise empty.
    std::string GetRealmIdOpenedBy(std::string_view realmId) const;
    std::string GetLevelPackIdAfter(std::string_view packId) const;
    std::string GetLevelIdInPackAfter(std::string_view levelId) const;
    std::string GetLevelIdAfter(std::string_view levelId) const;
    // The realm where the player continues. Empty once all are won.
    std::string GetFirstIncompleteRealmId() const;
    // The realm to which the game leads the player: the backend's choice, or the first incomplete one.
    std::string GetNextRealmId() const;
    // Whether all levels of the pack are won. False if the player's progress in the pack is unknown.
    bool IsLevelPackWon(std::string_view packId) const;
    std::string GetFirstIncompleteLevelPackIdInRealm(std::string_view realmId) const; // empty if all are won
    std::string GetFirstIncompleteLevelIdInPack(std::string_view packId) const;
    std::string GetLastLevelIdInPack(std::string_view packId) const;
    std::string GetFirstKingdomLevelPackId() const;
    std::string GetFirstKingdomLevelId() const;

    // Names are in English, as entered by administrators. Display names are in the player's language. The name of a
    // realm can be preceded by its number.
    std::string GetNameForRealmId(std::string_view realmId) const;
    std::string GetDisplayNameForRealmId(std::string_view realmId, bool includeIndex) const;
    std::string GetNameForLevelPackId(std::string_view packId) const;
    std::string GetDisplayNameForLevelPackId(std::string_view packId) const;
    std::string GetNameForLevelId(std::string_view levelId) const;
    // A lobby has the name of its realm. A level outside the kingdom has `ownName`.
    std::string GetDisplayNameForLevel(std::string_view levelId, const std::string& ownName) const;
};

namespace ProgressStateExtensions {

constexpr bool IsComplete(ProgressState state) {
    return state == ProgressState::Completed || state == ProgressState::GoldCompleted;
}

// The animation of the gem above a portal that leads to a level pack.
std::string_view PortalGemStartAnimationName(ProgressState state);

} // namespace ProgressStateExtensions

} // namespace warren
