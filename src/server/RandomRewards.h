#pragma once

#include "backend/records/Inventory.h"
#include "server/Call.h"
#include "server/Players.h"

#include <string_view>

// What lies in eggs and presents: drawn from the published rewards, each as often as its weight says. Rabbits and rings
// that administrators put into eggs lie there, too, each as seldom as a reward with the smallest weight.
namespace warren::RandomRewards {

// False when nothing is published that could lie there.
bool IsAnything(const Call& call);

// The player has it at once; it is for the caller to save him. Some gold when nothing is published any more.
InventoryRewards::Reward Draw(const Call& call, Player& player);

// How often the reward is drawn, in percent: 0 for one that never is.
float DropRate(const Call& call, std::string_view rewardId);

} // namespace warren::RandomRewards
