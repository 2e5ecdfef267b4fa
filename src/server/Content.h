#pragma once

#include "engine/OrderedMap.h"
#include "server/Database.h"
#include "server/StoredRecord.h"

#include <string>
#include <string_view>

namespace warren {

// The kinds of content, and the record that each is stored as.
namespace ContentKind {

inline constexpr std::string_view Kingdom = "kingdom";           // KingdomIndex; there is one
inline constexpr std::string_view Realm = "realm";               // RealmIndex
inline constexpr std::string_view LevelPack = "levelPack";       // LevelPackIndex
inline constexpr std::string_view BuilderItem = "builderItem";   // BuilderItem, by name
inline constexpr std::string_view BuilderGroup = "builderGroup"; // BuilderGroup, by name
inline constexpr std::string_view Item = "item";                 // Item
inline constexpr std::string_view StoreProduct = "storeProduct"; // StoreProduct
inline constexpr std::string_view News = "news";                 // NewsUpdate
inline constexpr std::string_view Quest = "quest";               // UserQuest, as each player gets it
inline constexpr std::string_view Raffle = "raffle";             // Raffle, without entries

} // namespace ContentKind

namespace Content {

// In the order that the administrators gave them.
template<class T> OrderedMap<T> All(Database& data, std::string_view kind) {
    OrderedMap<T> records;
    Rows rows = data.Select("SELECT id, json FROM content WHERE kind = ? AND json IS NOT NULL ORDER BY position", kind);
    while (rows.Next())
        records.Append(rows.Text(0)) = FromStored<T>(rows.Text(1));
    return records;
}

} // namespace Content

} // namespace warren
