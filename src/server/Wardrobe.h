#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// Which rabbit a player plays with, and which rabbit wears which ring. The caller must save the player.
namespace warren::Wardrobe {

// Makes a rabbit the current one, or puts a ring on the rabbit `rabbitId`, which is empty for the default rabbit.
void Wear(const Call& call, Player& player, const std::string& itemId, const std::string& rabbitId);

// Wears an item that the player has just got; a ring goes on the current rabbit. Does nothing if the player already had
// one like it.
void WearNew(const Call& call, Player& player, const std::string& itemId);

} // namespace warren::Wardrobe
