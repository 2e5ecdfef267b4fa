/*
 * Turns won levels into player levels, and gives presents for reaching them. `WinsOf` counts the
 * wins, `After` converts them, and `GivePresents` writes the presents as rows of `claims`, which
 * `Waiting` lists until they are claimed. Progress isn't stored but computed from the wins; the
 * player's memory only holds the daily count and the first level still owed.
 */
#include "server/LevelUps.h"

#include "engine/Record.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <string>
#include <utility>

namespace warren {

namespace {

constexpr int32_t FirstLevel = 1;
constexpr int32_t WinsPerLevel = 5;
constexpr int32_t HeadStart = 2; // added to the wins, so that beginners soon reach the next level

// The level reached is stored with the item, so that `Waiting` can find and group these presents
// among other claims.
struct LevelUpPresent : InventoryItem {
    int32_t levelReached = 0;
};

} // namespace

template<> Record<LevelUpPresent> Describe() {
    return {
        RecordOf<InventoryItem>(),
        {"levelReached", &LevelUpPresent::levelReached},
    };
}

namespace {

// Lets the player claim the presents of a player level. Returns false if they were already given.
bool Give(const Call& call, int32_t level) {
    constexpr std::pair<const char*, int32_t> Presents[] = {{ItemClass::Hint, 1}, {ItemClass::Gold, 25}};
    LevelUpPresent present;
    present.user = call.userId;
    present.levelReached = level;
    int given = 0;
    for (const auto& [itemClass, quantity] : Presents) {
        // The id is the same for each attempt, so a repeated insert is ignored and nothing is
        // given twice.
        present.id = call.userId + ".level." + std::to_string(level) + "." + itemClass;
        present.itemClass = itemClass;
        present.initialUses = present.claimableUses = quantity;
        given += call.data.Run("INSERT OR IGNORE INTO claims (id, user, json) VALUES (?, ?, ?)", present.id,
                               call.userId, ToJson(present));
    }
    return given > 0;
}

} // namespace

namespace LevelUps {

// `count` skips null, so visits without a win don't count. An unknown user has 0 wins.
int32_t WinsOf(const Call& call, const std::string& userId) {
    Rows rows = call.data.Select("SELECT winsInDeletedLevels + (SELECT count(json ->> 'wonAt') FROM userLevelData "
                                 "WHERE user = users.id) FROM users WHERE id = ?",
                                 userId);
    return rows.Next() ? static_cast<int32_t>(rows.Integer(0)) : 0;
}

// A beginner has 0 + 2 points: level 1, with 2 of 5 reached. With 3 wins it is 5 points, so level
// 2 with 0 of 5.
PlayerLevel After(int32_t wins) {
    const int32_t counted = wins + HeadStart;
    return {FirstLevel + counted / WinsPerLevel, counted % WinsPerLevel, WinsPerLevel};
}

int32_t LevelOf(const Call& call) {
    return After(WinsOf(call, call.userId)).reached;
}

// Reverses `After`: level 4 takes 3 * 5 - 2 = 13 wins, so a player with 10 needs 3 more. Gives 0
// for levels already reached.
int32_t WinsUntil(const Call& call, int32_t level) {
    return std::max((level - FirstLevel) * WinsPerLevel - HeadStart - WinsOf(call, call.userId), 0);
}

void GivePresents(const Call& call, Player& player) {
    constexpr int32_t PerDay = 12; // player levels that bring presents; it takes sixty wins to reach that many
    PlayerMemory& memory = player.memory;
    if (const std::string today = Players::Today(); memory.levelUpsDay != today) {
        memory.levelUpsDay = today;
        memory.levelUpsOfDay = 0;
    }
    const int32_t reached = LevelOf(call);
    // Continues with the first owed level, or else tries the current one. Level 1 brings nothing:
    // `next` is then 2, and the loop doesn't run.
    int32_t next = memory.levelUpOwed > 0 ? memory.levelUpOwed : std::max(reached, FirstLevel + 1);
    for (; next <= reached && memory.levelUpsOfDay < PerDay; ++next)
        memory.levelUpsOfDay += Give(call, next) ? 1 : 0;
    // If the daily limit stops the loop at level 20 of 22, remembers 20, and a later day goes on
    // from there. Levels whose presents were already given don't use up the limit.
    memory.levelUpOwed = next <= reached ? next : 0;
}

std::vector<LevelUpInfo> Waiting(const Call& call) {
    std::vector<LevelUpInfo> levels;
    Rows rows = call.data.Select("SELECT json FROM claims WHERE user = ? AND json ->> 'levelReached' > 0 "
                                 "AND json ->> 'claimableUses' > 0 ORDER BY json ->> 'levelReached', number",
                                 call.userId);
    while (rows.Next()) {
        const auto present = FromStored<LevelUpPresent>(rows.Text(0));
        // Rows are sorted by level, so comparing with the last entry is enough to group them.
        if (levels.empty() || levels.back().levelReached != present.levelReached)
            levels.push_back({present.levelReached, {}});
        levels.back().rewards.push_back({.inventoryItem = present, .itemInfo = {}});
    }
    return levels;
}

} // namespace LevelUps

} // namespace warren
