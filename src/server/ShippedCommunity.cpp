#include "server/ShippedCommunity.h"

#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "backend/records/User.h"
#include "backend/records/UserLevelData.h"
#include "backend/records/UserLevelSession.h"
#include "engine/OrderedMap.h"
#include "engine/Record.h"
#include "engine/Resources.h"
#include "level/Level.h"
#include "server/Content.h"
#include "server/LevelTexts.h"
#include "server/Players.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace warren {

namespace {

struct ShippedPlayer {
    std::string name;
    std::string rabbit; // name of the rabbit's skin
    std::string ring;
};

// A player's rating and tip for another player's level, which this player has won.
struct ShippedOpinion {
    std::string player;
    int32_t rating = 0;
    int32_t tip = 0; // amount of gold
};

struct ShippedLevel {
    std::string file;
    std::string author;
    std::string publishedAt;
    std::string sharingToken;
    std::vector<std::string> tags;
    int32_t plays = 1; // rounds that each of the other players needed to win
    std::vector<ShippedOpinion> opinions;
};

struct Shipped {
    OrderedMap<ShippedPlayer> playerById;
    std::vector<ShippedLevel> levels;
};

} // namespace

template<> Record<ShippedPlayer> Describe() {
    return {{"name", &ShippedPlayer::name}, {"rabbit", &ShippedPlayer::rabbit}, {"ring", &ShippedPlayer::ring}};
}

template<> Record<ShippedOpinion> Describe() {
    return {{"player", &ShippedOpinion::player}, {"rating", &ShippedOpinion::rating}, {"tip", &ShippedOpinion::tip}};
}

template<> Record<ShippedLevel> Describe() {
    return {
        {"file", &ShippedLevel::file},
        {"author", &ShippedLevel::author},
        {"publishedAt", &ShippedLevel::publishedAt},
        {"sharingToken", &ShippedLevel::sharingToken},
        {"tags", &ShippedLevel::tags},
        {"plays", &ShippedLevel::plays},
        {"opinions", &ShippedLevel::opinions},
    };
}

template<> Record<Shipped> Describe() {
    return {{"playerById", &Shipped::playerById}, {"levels", &Shipped::levels}};
}

namespace {

template<class T> T Read(const std::string& file) {
    std::string text;
    if (const std::error_code error = Resources::Read(file, text))
        throw std::runtime_error(file + ": " + error.message());
    return FromStored<T>(text);
}

// Gives a rabbit or ring to the player. Returns its description, which the player's record needs while it is worn.
ItemInfo PutItem(Database& data, const OrderedMap<Item>& itemById, const std::string& owner,
                 const std::string& itemClass, const std::string& skinName) {
    ItemInfo info;
    info.itemClass = itemClass;
    info.skinName = skinName;
    if (skinName == DefaultItem(itemClass).skinName)
        return info; // the default rabbit or ring isn't stored, because all players have it
    info.inventoryItemId = owner + "." + itemClass;
    InventoryItem copy(info);
    const auto isIt = [&info](const auto& each) {
        return each.second.itemClass == info.itemClass && each.second.skinName == info.skinName;
    };
    if (const auto item = std::ranges::find_if(itemById, isIt); item != itemById.end()) {
        copy.sourceInfo->displayName = item->second.displayName;
        copy.sourceInfo->rarity = item->second.rarity;
    }
    data.Run("INSERT INTO inventoryItems (id, user, itemClass, rarity, json) VALUES (?1, ?2, ?3, ?4, ?5) "
             "ON CONFLICT (id) DO UPDATE SET rarity = ?4, json = ?5 WHERE json != ?5",
             copy.id, owner, itemClass, static_cast<int64_t>(copy.sourceInfo->rarity), ToJson(copy));
    return info;
}

// Stores a player without a device or password, so that nobody can log in as this player.
void PutPlayer(Database& data, const OrderedMap<Item>& itemById, const std::string& id, const ShippedPlayer& shipped) {
    Player player;
    player.user.id = id;
    player.user.username = player.user.usernameDisplay = shipped.name;
    player.user.confirmedAt = "2026-01-01T00:00:00Z"; // marks an account, not a guest
    data.Run("INSERT INTO users (id, user, data, appData, memory) VALUES (?1, ?2, ?3, ?4, ?5) "
             "ON CONFLICT (id) DO UPDATE SET user = ?2 WHERE user != ?2",
             id, ToJson(player.user), ToJson(player.data), ToJson(player.appData), ToJson(player.memory));
    Players::KeepName(data, player.user);

    Item rabbit(PutItem(data, itemById, id, ItemClass::Rabbit, shipped.rabbit));
    if (!shipped.ring.empty())
        rabbit.equippedRing = std::make_shared<ItemInfo>(PutItem(data, itemById, id, ItemClass::Ring, shipped.ring));
    data.Run("UPDATE users SET data = json_set(data, '$.equippedRabbit', json(?2), '$.itemsCount', "
             "(SELECT count(*) FROM inventoryItems WHERE user = ?1)) WHERE id = ?1",
             id, ToJson(rabbit));
}

Level PutLevel(Database& data, const ShippedLevel& shipped) {
    auto level = Read<Level>("backend/community/" + shipped.file);
    level.publishedAt = shipped.publishedAt;
    level.sharingToken = shipped.sharingToken;
    level.tags = shipped.tags;
    level.hasHint = true;
    level.validation->replay->id = level.id;
    data.Run("INSERT INTO levels (id, owner, sharingToken, json, published, shipped, wonHash) "
             "VALUES (?1, ?2, ?3, ?4, ?4, ?4, ?5) ON CONFLICT DO UPDATE SET sharingToken = ?3, json = ?4, "
             "published = ?4, shipped = ?4, wonHash = ?5 WHERE shipped IS NOT ?4",
             level.id, shipped.author, shipped.sharingToken, LevelTexts::Store(data, level),
             static_cast<int64_t>(level.definitionHash));
    LevelTexts::DropUnused(data, level.id);
    return level;
}

// Stores another player's record of the level, and the round that won it, which others can watch.
void PutOpinion(Database& data, const Level& level, int32_t plays, const ShippedOpinion& opinion) {
    constexpr int32_t MillisecondsPerTick = 32;
    const std::string id = opinion.player + "." + level.id;
    const UserLevelReplay& round = *level.validation->replay;
    UserLevelData record;
    record.id = id;
    record.wonAt = level.publishedAt;
    record.plays = plays;
    record.playsUntilWin = plays;
    record.timePlayed = plays * round.GetReplay()->LastGameplayTick() * MillisecondsPerTick;
    record.timePlayedUntilWin = record.timePlayed;
    record.rating = opinion.rating;
    if (opinion.tip > 0) {
        record.builderTip = opinion.tip;
        record.builderTipCurrencyType = CurrencyType::Gold;
    }
    data.Run("INSERT INTO userLevelData (id, user, level, json) VALUES (?, ?, ?, ?) "
             "ON CONFLICT DO NOTHING",
             id, opinion.player, level.id, ToJson(record));

    UserLevelSession session(level.definitionHash, {round});
    session.id = id;
    data.Run("INSERT INTO userLevelSessions (id, user, level, json) VALUES (?1, ?2, ?3, ?4) "
             "ON CONFLICT (id) DO UPDATE SET json = ?4 WHERE json != ?4",
             id, opinion.player, level.id, ToJson(session));
}

} // namespace

void ShippedCommunity::Update(Database& data) {
    const auto shipped = Read<Shipped>("backend/community.json");
    const auto itemById = Content::All<Item>(data, ContentKind::Item);
    for (const auto& [id, player] : shipped.playerById)
        PutPlayer(data, itemById, id, player);
    for (const ShippedLevel& level : shipped.levels) {
        const Level put = PutLevel(data, level);
        for (const ShippedOpinion& opinion : level.opinions)
            PutOpinion(data, put, level.plays, opinion);
    }
    for (const auto& [id, player] : shipped.playerById)
        data.Run("UPDATE users SET appData = json_set(appData, '$.publishedLevelsCount', "
                 "(SELECT count(*) FROM levels WHERE owner = users.id AND published IS NOT NULL)) WHERE id = ?",
                 id);
}

} // namespace warren
