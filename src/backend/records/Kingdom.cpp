#include "backend/records/Kingdom.h"

#include "engine/Record.h"

namespace warren {

template<> Record<KingdomIndex> Describe() {
    return {
        {"id", &KingdomIndex::id},         {"name", &KingdomIndex::name},   {"goldCount", &KingdomIndex::goldCount},
        {"realms", &KingdomIndex::realms}, {"level", &KingdomIndex::level},
    };
}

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

} // namespace warren
