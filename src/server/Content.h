#pragma once

#include "engine/OrderedMap.h"
#include "server/Database.h"
#include "server/StoredRecord.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The kinds of content. A comment names the record that is stored for each.
namespace ContentKind {

inline constexpr std::string_view Kingdom = "kingdom";           // stored as a KingdomIndex; there is only one kingdom
inline constexpr std::string_view Realm = "realm";               // stored as RealmIndex
inline constexpr std::string_view LevelPack = "levelPack";       // stored as LevelPackIndex
inline constexpr std::string_view PackPresent = "packPresent";   // stored as PackPresent, by the id of the level pack
inline constexpr std::string_view BuilderItem = "builderItem";   // stored as BuilderItem, by name
inline constexpr std::string_view BuilderGroup = "builderGroup"; // stored as BuilderGroup, by name
inline constexpr std::string_view Item = "item";                 // stored as an Item record
inline constexpr std::string_view StoreProduct = "storeProduct"; // stored as StoreProduct
inline constexpr std::string_view News = "news";                 // stored as NewsUpdate
inline constexpr std::string_view Quest = "quest";               // stored as UserQuest: a template for players
inline constexpr std::string_view Raffle = "raffle";             // stored as Raffle, without tickets

inline constexpr std::string_view Reward = "reward";             // stored as Reward
inline constexpr std::string_view StoreCatalog = "storeCatalog"; // stored as StoreCatalogIndex

} // namespace ContentKind

// What administrators prepare as drafts and then publish.
namespace Content {

// The published records, in the order set by the administrators.
template<class T> OrderedMap<T> All(Database& data, std::string_view kind) {
    OrderedMap<T> records;
    Rows rows = data.Select(
        "SELECT id, published FROM content WHERE kind = ? AND published IS NOT NULL ORDER BY position", kind);
    while (rows.Next())
        records.Append(rows.Text(0)) = FromStored<T>(rows.Text(1));
    return records;
}

// One published record. Empty if there is none with this id.
template<class T> std::optional<T> Find(Database& data, std::string_view kind, std::string_view id) {
    Rows rows =
        data.Select("SELECT published FROM content WHERE kind = ? AND id = ? AND published IS NOT NULL", kind, id);
    return rows.Next() ? std::optional(FromStored<T>(rows.Text(0))) : std::nullopt;
}

struct Draft {
    std::string id;
    std::string json;
    std::string publishedAt; // empty until it is published
};

std::vector<Draft> Drafts(Database& data, std::string_view kind);

// Throws a refusal (404) for an unknown id.
Draft FindDraft(Database& data, std::string_view kind, std::string_view id);

// Returns `wish`, with a number appended if another draft has that name.
std::string FreeName(Database& data, std::string_view kind, const std::string& wish);

// Stores a draft. A new one is added at the end.
void Save(Database& data, std::string_view kind, std::string_view id, const std::string& json);

// Whether the record ships with the game, even if administrators have changed it.
bool IsShipped(Database& data, std::string_view kind, std::string_view id);

// Throws a refusal if an amount of gold, gems or copies is out of range.
void CheckAmount(int64_t amount, int64_t least = 0);

void Publish(Database& data, std::string_view kind, std::string_view id);
void Unpublish(Database& data, std::string_view kind, std::string_view id);
void Remove(Database& data, std::string_view kind, std::string_view id);

// Deletes a draft. Players keep its published version until PublishAll() publishes all drafts of this kind.
void RemoveDraft(Database& data, std::string_view kind, std::string_view id);
void PublishAll(Database& data, std::string_view kind);

} // namespace Content

} // namespace warren
