/*
 * Finds realms and packs in the loaded kingdom, and fetches it anew. The lookups need a loaded
 * kingdom, and their pointers lead into it, so they mustn't be kept across Reload().
 */
#include "admin/managers/KingdomContainerScene.h"

namespace warren {

const Realm* KingdomContainerScene::FindRealm(std::string_view id) const {
    const size_t place = PlaceOf(_kingdom->realms, id);
    return place < _kingdom->realms.size() ? &_kingdom->realms[place] : nullptr;
}

const Realm* KingdomContainerScene::FindRealmOfPack(std::string_view packId) const {
    const size_t place = PlaceOfContainer(_kingdom->realms, packId);
    return place < _kingdom->realms.size() ? &_kingdom->realms[place] : nullptr;
}

const LevelPack* KingdomContainerScene::FindPack(std::string_view id) const {
    const Realm* realm = FindRealmOfPack(id);
    return realm ? &realm->levelPacks[PlaceOf(realm->levelPacks, id)] : nullptr;
}

void KingdomContainerScene::Reload(const std::function<void()>& then) {
    Request<Kingdom>(ClientOf(Kingdom()).Get(KingdomId), [this, then](const Kingdom& kingdom) {
        // Stored first, because the page and `then` both read it.
        _kingdom = kingdom;
        ShowAgain();
        then();
    });
}

} // namespace warren
