/*
 * Describes the progress records field by field. The kingdom, realm, level pack and level types
 * start with the record of ContentProgress, so a field added to that record reaches all four,
 * while the responses list only the members that wrap or index these types.
 */
#include "backend/records/Progress.h"

#include "engine/Record.h"

namespace warren {

template<> Record<ContentProgress> Describe() {
    return {
        {"id", &ContentProgress::id},
        {"name", &ContentProgress::name},
        {"progressState", &ContentProgress::progressState},
        {"goldFoundCount", &ContentProgress::goldFoundCount},
        {"completedLevelsCount", &ContentProgress::completedLevelsCount},
    };
}

// KingdomProgress has no members of its own, so the base record is all it needs.
template<> Record<KingdomProgress> Describe() {
    return {RecordOf<ContentProgress>()};
}

// `wasPlayed` is separate because ProgressState has no value for a level that was played but not
// completed.
template<> Record<LevelProgress> Describe() {
    return {
        RecordOf<ContentProgress>(),
        {"wasPlayed", &LevelProgress::wasPlayed},
    };
}

// The states in `levelPacksProgress` carry no ids, so their position is the only link to the level
// packs.
template<> Record<RealmProgress> Describe() {
    return {
        RecordOf<ContentProgress>(),
        {"levelPacksProgress", &RealmProgress::levelPacksProgress},
    };
}

// HasReward and HasClaimableReward are worked out from `rewards`, so they have no fields here.
template<> Record<LevelPackProgress> Describe() {
    return {
        RecordOf<ContentProgress>(),
        {"rewards", &LevelPackProgress::rewards},
        {"promised", &LevelPackProgress::promised},
        {"levelProgressById", &LevelPackProgress::levelProgressById},
    };
}

template<> Record<GetKingdomProgressResponse> Describe() {
    return {
        {"kingdomProgress", &GetKingdomProgressResponse::kingdomProgress},
        {"realmProgressById", &GetKingdomProgressResponse::realmProgressById},
        {"nextRealmId", &GetKingdomProgressResponse::nextRealmId},
        {"currentLevelId", &GetKingdomProgressResponse::currentLevelId},
    };
}

template<> Record<GetRealmProgressResponse> Describe() {
    return {
        {"realmProgress", &GetRealmProgressResponse::realmProgress},
        {"levelPackProgressById", &GetRealmProgressResponse::levelPackProgressById},
    };
}

template<> Record<GetKingdomLevelPackProgressResponse> Describe() {
    return {{"levelPackProgress", &GetKingdomLevelPackProgressResponse::levelPackProgress}};
}

template<> Record<GetBuilderLevelPackProgressResponse> Describe() {
    return {{"goldFoundByLevelId", &GetBuilderLevelPackProgressResponse::goldFoundByLevelId}};
}

} // namespace warren
