#pragma once

#include "backend/records/UserQuest.h"
#include "server/Call.h"

#include <cstdint>
#include <string>
#include <string_view>

// Every player gets three a day, at midnight UTC. What he has completed stays until he claims it.
namespace warren::Quests {

GetUserQuestsResponse OfPlayer(const Call& call);

// Whoever asks has done so much more of what quests of the type count.
void Advance(const Call& call, std::string_view type, int32_t amount);

void Save(const Call& call, const UserQuest& quest);

} // namespace warren::Quests
