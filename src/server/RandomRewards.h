#pragma once

#include "backend/records/Inventory.h"
#include "server/Call.h"
#include "server/Players.h"

#include <string_view>

// Draws what is in eggs and presents: published rewards, according to their weights, and rabbits and rings of the egg
// pool, which have a weight of 1.
namespace warren::RandomRewards {

// Whether anything is published that could be drawn.
bool IsAnything(const Call& call);

// Gives a random reward to the player. The caller must save the player. If nothing is published any more, the player
// gets some gold.
InventoryRewards::Reward Draw(const Call& call, Player& player);

// The chance to draw the reward, in percent. 0 if it is never drawn.
float DropRate(const Call& call, std::string_view rewardId);

} // namespace warren::RandomRewards
