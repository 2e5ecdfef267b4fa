#pragma once

#include "backend/records/UserQuest.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <string_view>

// Every player has up to six to do, each of another kind, small ones for the first minutes and larger ones for an
// evening, and royal ones two more. Each that he completes makes way for a harder one, until he has had twelve that
// day. New ones take the place of what he hasn't begun, or not finished within a week, at midnight UTC and each Monday.
// What he has completed stays until he claims it.
namespace warren::Quests {

// Who isn't royal, but could be, sees what he would get then.
GetUserQuestsResponse OfPlayer(const Call& call);

// What somebody has done, as quests count it.
struct Activity {
    int32_t gold = 0; // picked up, like the gems
    int32_t gems = 0;
    int32_t hops = 0;
    int32_t hopsInOneRound = 0;
    int32_t level = 0;                   // of the player, that he has reached
    int64_t timeOfWin = 0;               // in thousandths of a second; 0 without a win
    OrderedMap<int32_t> amountById = {}; // for the quests that levels count
    int32_t most = 0;                    // of each of these
};

// Moves on the quests of whoever asks.
void Count(const Call& call, const Activity& activity);

// With what the player has done for it.
void Save(const Call& call, const UserQuest& quest);

} // namespace warren::Quests
