#pragma once

#include "backend/records/Item.h"
#include "engine/Task.h"

namespace warren {

class Component;

// What the player has: a rabbit, or a ring on the rabbit that he hops with. He is seen so at once. False when he was
// told why not.
Task<bool> PutOn(ItemInfo item, Component& asker);

} // namespace warren
