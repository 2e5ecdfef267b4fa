/*
 * Maps the kingdom and its parts to records, in two forms. The index types refer to their parts by
 * id, while Kingdom, Realm and LevelPack nest the parts themselves, so the record of a Kingdom
 * builds on those of realms, packs and levels. IsPublished has no entry in the records, as it is
 * derived from publishedAt.
 */
#include "backend/records/Kingdom.h"

#include "engine/Record.h"

namespace warren {

template<> Record<KingdomIndex> Describe() {
    return {
        {"id", &KingdomIndex::id},         {"name", &KingdomIndex::name},   {"goldCount", &KingdomIndex::goldCount},
        {"realms", &KingdomIndex::realms}, {"level", &KingdomIndex::level},
    };
}

// "levels" is a list of ids, but "level" is the single id of the lobby. The names differ by one
// letter, so they are easily swapped.
template<> Record<RealmIndex> Describe() {
    return {
        {"id", &RealmIndex::id},
        {"name", &RealmIndex::name},
        {"goldCount", &RealmIndex::goldCount},
        {"levels", &RealmIndex::levels},
        {"levelPacks", &RealmIndex::levelPacks},
        {"level", &RealmIndex::level},
    };
}

template<> Record<LevelPackIndex> Describe() {
    return {
        {"id", &LevelPackIndex::id},
        {"name", &LevelPackIndex::name},
        {"levels", &LevelPackIndex::levels},
    };
}

template<> Record<LevelNameIndex> Describe() {
    return {
        {"id", &LevelNameIndex::id},
        {"name", &LevelNameIndex::name},
    };
}

// Takes id and name from the base, so a member added to the record of LevelNameIndex appears here
// too.
template<> Record<BuilderLevelIndex> Describe() {
    return {
        RecordOf<LevelNameIndex>(),
        {"sharingToken", &BuilderLevelIndex::sharingToken},
        {"publishedAt", &BuilderLevelIndex::publishedAt},
    };
}

// "levels" holds whole levels here but ids in LevelPackIndex, so the two records aren't
// interchangeable despite the equal name.
template<> Record<LevelPack> Describe() {
    return {
        {"id", &LevelPack::id},
        {"name", &LevelPack::name},
        {"publishedAt", &LevelPack::publishedAt},
        {"levels", &LevelPack::levels},
    };
}

template<> Record<Realm> Describe() {
    return {
        {"id", &Realm::id},
        {"name", &Realm::name},
        {"publishedAt", &Realm::publishedAt},
        {"levelPacks", &Realm::levelPacks},
        {"level", &Realm::level},
    };
}

// An id can be in several lists at once: a published level with unpublished changes is in both
// `played` and `changed`.
template<> Record<PlayersKingdom> Describe() {
    return {
        {"played", &PlayersKingdom::played},
        {"gated", &PlayersKingdom::gated},
        {"changed", &PlayersKingdom::changed},
    };
}

template<> Record<Kingdom> Describe() {
    return {
        {"id", &Kingdom::id},         {"name", &Kingdom::name},   {"publishedAt", &Kingdom::publishedAt},
        {"realms", &Kingdom::realms}, {"level", &Kingdom::level}, {"players", &Kingdom::players},
    };
}

} // namespace warren
