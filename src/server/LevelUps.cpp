#include "server/LevelUps.h"

#include "engine/Record.h"
#include "server/StoredRecord.h"

#include <string>
#include <utility>

namespace warren {

namespace {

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

namespace LevelUps {

void CountWin(const Call& call) {
    constexpr int64_t WinsPerLevel = 5;
    constexpr std::pair<const char*, int32_t> Presents[] = {{ItemClass::Hint, 1}, {ItemClass::Gold, 25}};
    Rows rows = call.data.Select("SELECT count(json ->> 'wonAt') FROM userLevelData WHERE user = ?", call.userId);
    const int64_t wins = rows.Next() ? rows.Integer(0) : 0;
    if (wins == 0 || wins % WinsPerLevel != 0)
        return;
    LevelUpPresent present;
    present.user = call.userId;
    present.levelReached = static_cast<int32_t>(1 + wins / WinsPerLevel);
    for (const auto& [itemClass, quantity] : Presents) {
        present.id = call.userId + ".level." + std::to_string(present.levelReached) + "." + itemClass;
        present.itemClass = itemClass;
        present.initialUses = present.claimableUses = quantity;
        // Levels that were deleted no longer count, but nobody gets there twice.
        call.data.Run("INSERT OR IGNORE INTO claims (id, user, json) VALUES (?, ?, ?)", present.id, call.userId,
                      ToJson(present));
    }
}

std::vector<LevelUpInfo> Waiting(const Call& call) {
    std::vector<LevelUpInfo> levels;
    Rows rows = call.data.Select("SELECT json FROM claims WHERE user = ? AND json ->> 'levelReached' > 0 "
                                 "AND json ->> 'claimableUses' > 0 ORDER BY json ->> 'levelReached', number",
                                 call.userId);
    while (rows.Next()) {
        const auto present = FromStored<LevelUpPresent>(rows.Text(0));
        if (levels.empty() || levels.back().levelReached != present.levelReached)
            levels.push_back({present.levelReached, {}});
        levels.back().rewards.push_back({.inventoryItem = present, .itemInfo = {}});
    }
    return levels;
}

} // namespace LevelUps

} // namespace warren
