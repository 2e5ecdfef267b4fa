#pragma once

#include "engine/EnumNames.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Items that players can own or use: how they are displayed, and the catalogue of all.
namespace warren {

// The class of an item, as it is stored in all records.
namespace ItemClass {

inline constexpr auto Gem = "gem";
inline constexpr auto Hint = "hint";
inline constexpr auto SlowTime = "slowtime";
inline constexpr auto Gold = "gold";
inline constexpr auto Rabbit = "rabbit";
inline constexpr auto Ring = "ring";
inline constexpr auto LevelPack = "levelPack";
inline constexpr auto BuilderItem = "builderItem";
inline constexpr auto LevelSlot = "levelSlot";
inline constexpr auto Trophy = "trophy";
inline constexpr auto Egg = "egg";
inline constexpr auto GameMode = "gameMode";
inline constexpr auto Encounter = "encounter";
inline constexpr auto Theme = "theme";
inline constexpr auto WhitelistKey = "whitelistKey";

inline constexpr std::array All = {Gem,       Hint,   SlowTime, Gold,     Rabbit,    Ring, BuilderItem,
                                   LevelSlot, Trophy, Egg,      GameMode, Encounter, Theme};

// Whether each item of the class is unique, such as a rabbit. All other classes are only counted.
bool IsItemItemClass(std::string_view itemClass);
bool IsCurrencyItemClass(std::string_view itemClass);
std::optional<CurrencyType> ToCurrencyType(std::string_view itemClass);

} // namespace ItemClass

enum class Rarity : int32_t { Common, Uncommon, Rare, Epic, Legendary, NFT, Mythic, Perfect };

inline constexpr EnumName RarityNames[] = {
    {"Common", 0},    {"Uncommon", 1}, {"Rare", 2},   {"Epic", 3},
    {"Legendary", 4}, {"NFT", 5},      {"Mythic", 6}, {"Perfect", 7},
};
template<> inline constexpr std::span<const EnumName> NamesOf<Rarity> = RarityNames;

// Where the server gives out an item.
enum class ItemPool : int32_t { Encounter = 0, Store = 1, DailyChallenge = 3, Egg = 4, Merge = 5, Raffle = 6 };

struct MonthDay {
    int32_t month = 1; // January is 1
    int32_t day = 1;
};

// A period that recurs every year.
struct DateRange {
    MonthDay start;
    MonthDay end;
};

struct ItemInfo {
    std::string itemClass;
    std::string skinName;
    std::string inventoryItemId; // set if the item belongs to a player
    std::optional<int32_t> numberId;
    std::optional<int32_t> nftTokenId;
    std::shared_ptr<ItemInfo> equippedRing; // only for rabbits
};

// An entry of the catalogue.
struct Item : ItemInfo {
    std::string id;
    std::string storeProduct; // id of the product that sells or grants the item
    std::string displayName;
    int32_t initialSupply = 0;
    std::string minAppVersion;
    Rarity rarity = Rarity::Common;
    std::optional<DateRange> availability;
    std::vector<ItemPool> pools;
    int32_t remainingSupply = 0;
    bool isAvailable = false;

    Item() = default;
    explicit Item(const ItemInfo& info);

    bool IsScheduledForLater() const { return !isAvailable && availability; }
};

// The item that players wear if they own no item of this class.
Item DefaultItem(const std::string& itemClass);

template<> Record<MonthDay> Describe();
template<> Record<DateRange> Describe();
template<> Record<ItemInfo> Describe();
template<> Record<Item> Describe();

} // namespace warren
