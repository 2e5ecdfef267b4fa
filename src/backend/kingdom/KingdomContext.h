#pragma once

#include "backend/records/Kingdom.h"
#include "backend/records/Progress.h"
#include "engine/OrderedMap.h"

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

// The game's own levels as this program knows them: where they stand, and how far the player has come. The clients of
// the kingdom keep it up to date; whoever plays, marks what was won at once, since the backend is only asked again
// later.
//
// An empty id, given or returned, is none.
class KingdomContext {
public:
    // Where everything stands, from the reference data.
    KingdomIndex kingdomIndex;
    OrderedMap<RealmIndex> realmIndexById;
    OrderedMap<LevelPackIndex> levelPackIndexById;
    OrderedMap<LevelNameIndex> levelIndexById;

    // What the backend said last. Records are shared: a change of a current one is a change of the one in here.
    OrderedMap<std::shared_ptr<RealmProgress>> realmProgressById;
    OrderedMap<std::shared_ptr<LevelPackProgress>> levelPackProgressById;
    std::string nextRealmId; // see GetNextRealmId

    // Where the player is; each may be null.
    std::shared_ptr<KingdomProgress> kingdomProgress;
    std::shared_ptr<RealmProgress> realmProgress;
    std::shared_ptr<LevelPackProgress> levelPackProgress;
    std::shared_ptr<LevelProgress> levelProgress;

    // Unlocked since the program began, while its wall in the kingdom's lobby hasn't been seen to open.
    std::string lastRealmIdUnlockedThisSession;
    // Has got its gem, or a better one, since the program began, while that hasn't been seen in a lobby.
    std::string lastPackIdWonThisSession;

    // The last level came with the game, and the player has been told why.
    bool isPlayedWithoutBackend = false;

    static KingdomContext& Instance();

    // Forgets all progress.
    void Reset();

    // What the backend has just told takes the place of what was known. Current records stay what they are.
    void Store(const GetKingdomProgressResponse& progress);
    void Store(const GetRealmProgressResponse& progress);
    void Store(const LevelPackProgress& progress);
    // They can't be taken once more.
    void OnRewardsClaimed(const std::vector<std::string>& rewardIds);

    // Where the player is, by the most exact thing that is known.
    std::string RealmId() const;

    // A new record, which isn't kept, where the backend hasn't told any.
    std::shared_ptr<RealmProgress> GetRealmProgress(std::string_view realmId) const;
    std::shared_ptr<LevelPackProgress> GetLevelPackProgress(std::string_view packId) const;
    std::shared_ptr<LevelProgress> GetLevelProgress(const std::shared_ptr<LevelPackProgress>& pack,
                                                    std::string_view levelId) const;
    std::shared_ptr<LevelProgress> GetLevelProgress(std::string_view levelId) const;
    // The player is there now.
    void EnterLevelPack(std::string_view packId);
    // Makes it the current level, in the current pack.
    void UpdateLevelProgress(std::string_view levelId);
    // The first of each pack, every other one once that before it is won, and wherever he has been: another may stand
    // before it now.
    bool IsLevelOpen(std::string_view levelId) const;

    std::string GetRealmIdForLevelPackId(std::string_view packId) const;
    std::string GetRealmIdForLevelId(std::string_view levelId) const; // also for the realm's lobby
    std::string GetLevelPackIdForLevelId(std::string_view levelId) const;
    // Players can come there: it was published, and so was all that it stands in.
    bool HasLevel(std::string_view levelId) const;

    // The way through the campaign. What isn't on it has none before it.
    size_t CountLevelsBefore(std::string_view levelId) const;
    std::string GetRealmIdAfter(std::string_view realmId) const;
    // The one after a realm that is complete, unless the player has won something there.
    std::string GetRealmIdOpenedBy(std::string_view realmId) const;
    std::string GetLevelPackIdAfter(std::string_view packId) const;
    std::string GetLevelIdInPackAfter(std::string_view levelId) const;
    std::string GetLevelIdAfter(std::string_view levelId) const;
    // Where his journey through the kingdom goes on; empty once all are won.
    std::string GetFirstIncompleteRealmId() const;
    // To which one goes on from everywhere: the one that he is at, or else the first that he isn't done with.
    std::string GetNextRealmId() const;
    // False as long as his progress there isn't known.
    bool IsLevelPackWon(std::string_view packId) const;
    std::string GetFirstIncompleteLevelPackIdInRealm(std::string_view realmId) const; // empty once all are won
    std::string GetFirstIncompleteLevelIdInPack(std::string_view packId) const;
    std::string GetLastLevelIdInPack(std::string_view packId) const;
    std::string GetFirstKingdomLevelPackId() const;
    std::string GetFirstKingdomLevelId() const;

    // As the kingdom's makers named it; the display name is in the player's language. That of a realm may begin with
    // its number.
    std::string GetNameForRealmId(std::string_view realmId) const;
    std::string GetDisplayNameForRealmId(std::string_view realmId, bool includeIndex) const;
    std::string GetNameForLevelPackId(std::string_view packId) const;
    std::string GetDisplayNameForLevelPackId(std::string_view packId) const;
    std::string GetNameForLevelId(std::string_view levelId) const;
    // A lobby has that of its realm, and a level that isn't the kingdom's the one that its builder gave it.
    std::string GetDisplayNameForLevel(std::string_view levelId, const std::string& ownName) const;
};

namespace ProgressStateExtensions {

constexpr bool IsComplete(ProgressState state) {
    return state == ProgressState::Completed || state == ProgressState::GoldCompleted;
}

// Of the gem over a portal that leads to a pack.
std::string_view PortalGemStartAnimationName(ProgressState state);

} // namespace ProgressStateExtensions

} // namespace warren
