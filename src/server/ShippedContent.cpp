#include "server/ShippedContent.h"

#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "level/Level.h"
#include "server/Content.h"
#include "server/LevelTexts.h"
#include "server/ShippedCommunity.h"
#include "server/StoredRecord.h"

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string_view>

namespace warren::ShippedContent {

namespace {

using Json = nlohmann::ordered_json;

constexpr auto PublishedAt = "2026-01-01T00:00:00Z";

std::string Read(std::string_view file) {
    std::string text;
    if (const std::error_code error = Resources::Read(file, text))
        throw std::runtime_error(std::string(file) + ": " + error.message());
    return text;
}

// Stores each record of a JSON object under its key, in the same order. Doesn't overwrite what administrators have
// changed.
void PutAll(Database& data, std::string_view kind, const Json& recordById) {
    int64_t position = 0;
    for (const auto& [id, record] : recordById.items()) {
        const std::string json = record.dump();
        data.Run("INSERT INTO content (kind, id, position, json, published, publishedAt, shipped) "
                 "VALUES (?1, ?2, ?3, ?4, ?4, ?5, ?4) ON CONFLICT DO UPDATE SET position = ?3, "
                 "json = iif(json IS shipped, ?4, json), published = iif(published IS shipped, ?4, published), "
                 "shipped = ?4 WHERE shipped IS NOT ?4 OR position IS NOT ?3",
                 kind, id, position++, json, PublishedAt);
    }
}

// Deletes records that don't ship any more, unless an administrator has changed them.
void RemoveOthers(Database& data, std::string_view kind, const Json& recordById) {
    data.Run("DELETE FROM content WHERE kind = ? AND json IS shipped AND published IS shipped "
             "AND id NOT IN (SELECT key FROM json_each(?))",
             kind, recordById.dump());
}

// Newer versions may move levels to another pack. If an administrator has changed any pack, none is updated: otherwise
// some levels would be lost, and others would be in two packs.
void PutLevelPacks(Database& data, const Json& packs) {
    if (!data.Select("SELECT 1 FROM content WHERE kind = ? AND shipped IS NOT NULL "
                     "AND (json IS NOT shipped OR published IS NOT shipped)",
                     ContentKind::LevelPack)
             .Next())
        PutAll(data, ContentKind::LevelPack, packs);
}

void PutLevels(Database& data, std::string_view folder) {
    for (const std::string& file : Resources::List(folder, ".json")) {
        auto level = FromStored<Level>(Read(file));
        level.isKingdom = true;
        level.publishedAt = PublishedAt;
        level.hasHint = level.IsValidated() && level.validation->replay;
        if (level.hasHint)
            level.validation->replay->id = level.id;
        // Replaces a published level only if no administrator has changed it. A missing `hasHint` doesn't count as a
        // change, because the hint tester removes it.
        data.Run("INSERT INTO levels (id, json, published, shipped) VALUES (?1, ?2, ?2, ?2) "
                 "ON CONFLICT DO UPDATE SET json = iif(json IS shipped, ?2, json), published = "
                 "iif(json_remove(published, '$.hasHint') IS json_remove(shipped, '$.hasHint'), ?2, published), "
                 "shipped = ?2 WHERE shipped IS NOT ?2",
                 level.id, LevelTexts::Store(data, level));
        LevelTexts::DropUnused(data, level.id);
    }
}

} // namespace

void Update(Database& data) {
    LevelTexts::StoreAll(data);
    PutLevels(data, "levels");
    PutLevels(data, "backend/levels");

    const Json kingdom = Json::parse(Read("backend/kingdom.json"));
    PutAll(data, ContentKind::Kingdom, kingdom.at("kingdomById"));
    PutAll(data, ContentKind::Realm, kingdom.at("realmById"));
    PutLevelPacks(data, kingdom.at("levelPackById"));
    PutAll(data, ContentKind::PackPresent, Json::parse(Read("backend/presents.json")));

    const Json catalogue = Json::parse(Read("catalogue.json"));
    PutAll(data, ContentKind::BuilderItem, catalogue.at("builderItemByName"));
    PutAll(data, ContentKind::BuilderGroup, catalogue.at("builderGroupByName"));

    PutAll(data, ContentKind::Item, Json::parse(Read("backend/items.json")));
    PutAll(data, ContentKind::StoreProduct, Json::parse(Read("backend/products.json")));
    PutAll(data, ContentKind::StoreCatalog, Json::parse(Read("backend/storeCatalogs.json")));
    PutAll(data, ContentKind::News, Json::parse(Read("backend/news.json")));
    const Json quests = Json::parse(Read("backend/quests.json"));
    PutAll(data, ContentKind::Quest, quests);
    RemoveOthers(data, ContentKind::Quest, quests);
    PutAll(data, ContentKind::Reward, Json::parse(Read("backend/rewards.json")));
    PutAll(data, ContentKind::Raffle, Json::parse(Read("backend/raffles.json")));
    ShippedCommunity::Update(data);
}

} // namespace warren::ShippedContent
