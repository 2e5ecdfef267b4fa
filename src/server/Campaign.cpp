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

// Removes the ids of realms, level packs or levels that aren't published.
template<class Index> void KeepKnown(std::vector<std::string>& ids, const OrderedMap<Index>& indexById) {
    std::erase_if(ids, [&indexById](const std::string& id) { return !indexById.Find(id); });
}

// The ids of the kingdom's published levels.
OrderedMap<bool> PublishedLevels(Database& data) {
    OrderedMap<bool> published;
    Rows rows = data.Select("SELECT id FROM levels WHERE owner IS NULL AND published IS NOT NULL");
    while (rows.Next())
        published.Append(rows.Text(0)) = true;
    return published;
}

} // namespace

Campaign::Campaign(Database& data)
    : kingdom(TheKingdom(data)), realmById(Content::All<RealmIndex>(data, ContentKind::Realm)),
      levelPackById(Content::All<LevelPackIndex>(data, ContentKind::LevelPack)) {
    const OrderedMap<bool> publishedLevels = PublishedLevels(data);
    for (auto& [packId, pack] : levelPackById)
        KeepKnown(pack.levels, publishedLevels);
    KeepKnown(kingdom.realms, realmById);
    PutCommunityLast(kingdom.realms);
    for (auto& [realmId, realm] : realmById) {
        KeepKnown(realm.levelPacks, levelPackById);
        // Removes packs without levels, because players could never complete them.
        std::erase_if(realm.levelPacks,
                      [this](const std::string& id) { return levelPackById.Find(id)->levels.empty(); });
        for (const std::string& packId : realm.levelPacks) {
            const std::vector<std::string>& levels = levelPackById.Find(packId)->levels;
            realm.levels.insert(realm.levels.end(), levels.begin(), levels.end());
        }
        realm.goldCount = GoldInLevel * static_cast<int32_t>(realm.levels.size());
        kingdom.goldCount += realm.goldCount;
    }
    // Removes realms without levels, which would block the way through the kingdom. The community realm may be empty,
    // because no path leads on from there.
    std::erase_if(kingdom.realms, [this](const std::string& id) {
        return id != CommunityRealmId && realmById.Find(id)->levels.empty();
    });
}

bool Campaign::IsInRealm(std::string_view levelId, std::string_view realmId) const {
    return std::ranges::count(realmById.Find(realmId)->levels, levelId) > 0;
}

const LevelPackIndex* Campaign::PackOf(std::string_view levelId) const {
    for (const std::string& realmId : kingdom.realms) {
        for (const std::string& packId : realmById.Find(realmId)->levelPacks) {
            const LevelPackIndex& pack = *levelPackById.Find(packId);
            if (std::ranges::find(pack.levels, levelId) != pack.levels.end())
                return &pack;
        }
    }
    return nullptr;
}

bool Campaign::HasPack(std::string_view id) const {
    return std::ranges::any_of(kingdom.realms, [&](const std::string& realmId) {
        return std::ranges::count(realmById.Find(realmId)->levelPacks, id) > 0;
    });
}

const RealmIndex* Campaign::OpenRealm(std::string_view id) const {
    const bool isInKingdom = std::ranges::find(kingdom.realms, id) != kingdom.realms.end();
    return isInKingdom ? realmById.Find(id) : nullptr;
}

void Campaign::PutCommunityLast(std::vector<std::string>& realmIds) {
    std::ranges::stable_partition(realmIds, [](const std::string& id) { return id != CommunityRealmId; });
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
