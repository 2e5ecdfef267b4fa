#pragma once

#include "backend/records/UserQuest.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <string_view>

// Quests of the players. Each player has up to five, each of another type. Royal players, who own a unique item, have
// two more. A completed quest is replaced by a harder one, up to 24 a day. At midnight UTC (royal quests: on Mondays),
// new quests replace those that weren't begun, or not finished within a week. Completed ones stay until they are
// claimed.
namespace warren::Quests {

// The caller's quests. Players who could become royal also get samples of royal quests.
GetUserQuestsResponse OfPlayer(const Call& call);

// What a player has done in a level, for the progress of quests.
struct Activity {
    int32_t gold = 0; // number of pieces picked up
    int32_t gems = 0;
    int32_t hops = 0;
    int32_t hopsInOneRound = 0;
    int32_t level = 0;                   // player level that was reached
    int64_t timeOfWin = 0;               // in milliseconds; 0 without a win
    OrderedMap<int32_t> amountById = {}; // progress that the game has counted during the level, by the quest's id
    int32_t most = 0;                    // upper limit for each value in `amountById`
};

// Adds the activity to the caller's quests.
void Count(const Call& call, const Activity& activity);

// Stores the quest's new progress.
void Save(const Call& call, const UserQuest& quest);

} // namespace warren::Quests
