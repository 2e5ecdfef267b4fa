/*
 * Turns the ids of realms, packs and levels into readable names from the indexes in
 * KingdomContext. A pack is called after its realm, with a numeral for its place there. The
 * display variants translate the English name first and add the number or numeral afterwards, so
 * that neither becomes part of the text to translate. An unknown id yields a fallback text or an
 * empty string, not an error.
 */
#include "backend/PlayersLanguage.h"
#include "backend/kingdom/KingdomContext.h"

#include <algorithm>

namespace warren {

namespace {

std::string ComingSoon() {
    constexpr std::string_view Term = "Coming Soon!";
    const Terms* terms = ServerContext::Instance().terms;
    return std::string(terms ? terms->Get(Term) : Term);
}

// " I", " II", and " III" for all others.
std::string Numeral(const RealmIndex& realm, std::string_view packId) {
    // The position counts from 0, so the second pack of a realm has position 1 and gets " II".
    const auto position = std::ranges::find(realm.levelPacks, packId) - realm.levelPacks.begin();
    return position == 0 ? " I" : position == 1 ? " II" : " III";
}

} // namespace

std::string KingdomContext::GetNameForRealmId(std::string_view realmId) const {
    const RealmIndex* realm = realmIndexById.Find(realmId);
    return realm ? realm->name : ComingSoon();
}

std::string KingdomContext::GetDisplayNameForRealmId(std::string_view realmId, bool includeIndex) const {
    std::string name = InPlayersLanguage(GetNameForRealmId(realmId));
    const auto position = std::ranges::find(kingdomIndex.realms, realmId);
    // The realm keeps its plain name if it isn't in the kingdom's order, since it then has no
    // position to show.
    if (!includeIndex || position == kingdomIndex.realms.end() || realmId == CommunityRealmId || name == ComingSoon())
        return name;
    // The third realm has position 2, so its name starts with "3. ".
    return std::to_string(position - kingdomIndex.realms.begin() + 1) + ". " + name;
}

std::string KingdomContext::GetNameForLevelPackId(std::string_view packId) const {
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelPackId(packId));
    return realm ? realm->name + Numeral(*realm, packId) : std::string();
}

std::string KingdomContext::GetDisplayNameForLevelPackId(std::string_view packId) const {
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelPackId(packId));
    return realm ? InPlayersLanguage(realm->name) + Numeral(*realm, packId) : "Unlinked";
}

std::string KingdomContext::GetNameForLevelId(std::string_view levelId) const {
    const LevelNameIndex* level = levelIndexById.Find(levelId);
    return level ? level->name : std::string();
}

std::string KingdomContext::GetDisplayNameForLevel(std::string_view levelId, const std::string& ownName) const {
    // Level ids are tried first, because a lobby isn't expected in this index and is found through
    // its realm below.
    if (const LevelNameIndex* level = levelIndexById.Find(levelId))
        return InPlayersLanguage(level->name);
    const RealmIndex* realm = realmIndexById.Find(GetRealmIdForLevelId(levelId)); // whose lobby it is
    return realm ? InPlayersLanguage(realm->name) : ownName;
}

} // namespace warren
