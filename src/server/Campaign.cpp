#include "server/Campaign.h"

#include "server/Content.h"

#include <algorithm>
#include <stdexcept>

namespace warren {

namespace {

constexpr int32_t GoldInLevel = 3;

KingdomIndex TheKingdom(Database& data) {
    OrderedMap<KingdomIndex> kingdoms = Content::All<KingdomIndex>(data, ContentKind::Kingdom);
    if (kingdoms.IsEmpty())
        throw std::runtime_error("there is no kingdom");
    return std::move(kingdoms.begin()->second);
}

} // namespace

Campaign::Campaign(Database& data)
    : kingdom(TheKingdom(data)), realmById(Content::All<RealmIndex>(data, ContentKind::Realm)),
      levelPackById(Content::All<LevelPackIndex>(data, ContentKind::LevelPack)) {
    for (auto& [realmId, realm] : realmById) {
        for (const std::string& packId : realm.levelPacks) {
            if (const LevelPackIndex* pack = levelPackById.Find(packId))
                realm.levels.insert(realm.levels.end(), pack->levels.begin(), pack->levels.end());
        }
        realm.goldCount = GoldInLevel * static_cast<int32_t>(realm.levels.size());
        kingdom.goldCount += realm.goldCount;
    }
}

const LevelPackIndex* Campaign::PackOf(std::string_view levelId) const {
    for (const auto& [packId, pack] : levelPackById) {
        if (std::find(pack.levels.begin(), pack.levels.end(), levelId) != pack.levels.end())
            return &pack;
    }
    return nullptr;
}

std::string Campaign::FirstLevel() const {
    for (const std::string& realmId : kingdom.realms) {
        const RealmIndex* realm = realmById.Find(realmId);
        if (realm && !realm->levels.empty())
            return realm->levels.front();
    }
    return {};
}

} // namespace warren
