#pragma once

#include "backend/records/Item.h"
#include "engine/Task.h"

namespace warren {

class Component;

// Equips a rabbit, or a ring for the current rabbit, and shows it immediately. After a failure tells the player why,
// and returns false.
Task<bool> PutOn(ItemInfo item, Component& requester);

} // namespace warren
