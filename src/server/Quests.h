#pragma once

#include "backend/records/UserQuest.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <string_view>

// Every player has six to do, small ones for the first minutes and larger ones for an evening, and royal ones two more.
// New ones take the place of what he hasn't begun, or not finished within a week, at midnight UTC and each Monday. What
// he has completed stays until he claims it.
namespace warren::Quests {

// Who isn't royal sees what he would get then.
GetUserQuestsResponse OfPlayer(const Call& call);

// Whoever asks has done so much more of what quests of the type count.
void Advance(const Call& call, std::string_view type, int32_t amount);

// The same by quest, for those that levels count.
void AdvanceCounted(const Call& call, const OrderedMap<int32_t>& amountById, int32_t most);

// So much at once: hops in one round, or the level that he is at.
void Reach(const Call& call, std::string_view type, int32_t amount);

// He has won a level, in so many thousandths of a second.
void Finish(const Call& call, int64_t time);

// With what the player has done for it.
void Save(const Call& call, const UserQuest& quest);

} // namespace warren::Quests
