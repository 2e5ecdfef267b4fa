#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// As which rabbit a player hops, and which rabbit wears which ring. It is for the caller to save him.
namespace warren::Wardrobe {

// A rabbit, or a ring on the rabbit of that id: the usual one, who is nobody's item, has none.
void Wear(const Call& call, Player& player, const std::string& itemId, const std::string& rabbitId);

// What he has just bought, on the rabbit that he hops with. Whoever had one like it collects them, and stays as he is.
void WearNew(const Call& call, Player& player, const std::string& itemId);

} // namespace warren::Wardrobe
