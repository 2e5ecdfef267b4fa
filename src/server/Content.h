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

// The kinds of content, and the record that each is stored as.
namespace ContentKind {

inline constexpr std::string_view Kingdom = "kingdom";           // KingdomIndex; there is one
inline constexpr std::string_view Realm = "realm";               // RealmIndex
inline constexpr std::string_view LevelPack = "levelPack";       // LevelPackIndex
inline constexpr std::string_view PackPresent = "packPresent";   // PackPresent, by level pack
inline constexpr std::string_view BuilderItem = "builderItem";   // BuilderItem, by name
inline constexpr std::string_view BuilderGroup = "builderGroup"; // BuilderGroup, by name
inline constexpr std::string_view Item = "item";                 // Item
inline constexpr std::string_view StoreProduct = "storeProduct"; // StoreProduct
inline constexpr std::string_view News = "news";                 // NewsUpdate
inline constexpr std::string_view Quest = "quest";               // UserQuest, as each player gets it
inline constexpr std::string_view Raffle = "raffle";             // Raffle, without entries

inline constexpr std::string_view Reward = "reward";             // Reward
inline constexpr std::string_view StoreCatalog = "storeCatalog"; // StoreCatalogIndex

} // namespace ContentKind

// What administrators prepare as drafts and then publish.
namespace Content {

// What was published, in the order that the administrators gave it.
template<class T> OrderedMap<T> All(Database& data, std::string_view kind) {
    OrderedMap<T> records;
    Rows rows = data.Select(
        "SELECT id, published FROM content WHERE kind = ? AND published IS NOT NULL ORDER BY position", kind);
    while (rows.Next())
        records.Append(rows.Text(0)) = FromStored<T>(rows.Text(1));
    return records;
}

// One of them, without reading the others.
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

// The name as it is wished, with a number behind it when another draft has it.
std::string FreeName(Database& data, std::string_view kind, const std::string& wish);

// A new one goes to the end.
void Save(Database& data, std::string_view kind, std::string_view id, const std::string& json);

// Whether it comes with the game, however it was changed since.
bool IsShipped(Database& data, std::string_view kind, std::string_view id);

// Of gold, gems, copies: throws a refusal for one that can't be meant.
void CheckAmount(int64_t amount, int64_t least = 0);

void Publish(Database& data, std::string_view kind, std::string_view id);
void Unpublish(Database& data, std::string_view kind, std::string_view id);
void Remove(Database& data, std::string_view kind, std::string_view id);

// For kinds that reach players as a whole: a draft that is dropped stays with them until the rest is published.
void RemoveDraft(Database& data, std::string_view kind, std::string_view id);
void PublishAll(Database& data, std::string_view kind);

} // namespace Content

} // namespace warren
