#include "server/ShippedCommunity.h"

#include "backend/records/User.h"
#include "backend/records/UserLevelData.h"
#include "backend/records/UserLevelSession.h"
#include "engine/OrderedMap.h"
#include "engine/Record.h"
#include "engine/Resources.h"
#include "level/Level.h"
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
    std::string rabbit; // skins
    std::string ring;
};

// How somebody else liked a level after winning it.
struct ShippedOpinion {
    std::string player;
    int32_t rating = 0;
    int32_t tip = 0; // in gold
};

struct ShippedLevel {
    std::string file;
    std::string author;
    std::string publishedAt;
    std::string sharingToken;
    std::vector<std::string> tags;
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

// Nobody can log in as one of them: they have neither a device nor a password.
void PutPlayer(Database& data, const std::string& id, const ShippedPlayer& shipped) {
    Player player;
    player.user.id = id;
    player.user.username = player.user.usernameDisplay = shipped.name;
    player.user.confirmedAt = "2026-01-01T00:00:00Z"; // they are no guests
    player.data.equippedRabbit.skinName = shipped.rabbit;
    if (!shipped.ring.empty()) {
        ItemInfo ring;
        ring.itemClass = ItemClass::Ring;
        ring.skinName = shipped.ring;
        player.data.equippedRabbit.equippedRing = std::make_shared<ItemInfo>(ring);
    }
    data.Run("INSERT INTO users (id, user, data, appData, memory) VALUES (?1, ?2, ?3, ?4, ?5) "
             "ON CONFLICT (id) DO UPDATE SET user = ?2 WHERE user != ?2",
             id, ToJson(player.user), ToJson(player.data), ToJson(player.appData), ToJson(player.memory));
    Players::KeepName(data, player.user);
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

// With the round that won it, for others to watch.
void PutOpinion(Database& data, const Level& level, const ShippedOpinion& opinion) {
    constexpr int32_t MillisecondsPerTick = 32;
    const std::string id = opinion.player + "." + level.id;
    const UserLevelReplay& round = *level.validation->replay;
    UserLevelData record;
    record.id = id;
    record.wonAt = level.publishedAt;
    record.plays = 1;
    record.playsUntilWin = 1;
    record.timePlayed = round.GetReplay()->LastGameplayTick() * MillisecondsPerTick;
    record.timePlayedUntilWin = record.timePlayed;
    record.rating = opinion.rating;
    if (opinion.tip > 0) {
        record.builderTip = opinion.tip;
        record.builderTipCurrencyType = CurrencyType::Gold;
    }
    data.Run("INSERT INTO userLevelData (id, user, level, json, house) VALUES (?1, ?2, ?3, ?4, ?2) "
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
    for (const auto& [id, player] : shipped.playerById)
        PutPlayer(data, id, player);
    for (const ShippedLevel& level : shipped.levels) {
        const Level put = PutLevel(data, level);
        for (const ShippedOpinion& opinion : level.opinions)
            PutOpinion(data, put, opinion);
    }
    for (const auto& [id, player] : shipped.playerById)
        data.Run("UPDATE users SET appData = json_set(appData, '$.publishedLevelsCount', "
                 "(SELECT count(*) FROM levels WHERE owner = users.id AND published IS NOT NULL)) WHERE id = ?",
                 id);
}

} // namespace warren
