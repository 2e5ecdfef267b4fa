#pragma once

#include "engine/Routine.h"

#include <string>

namespace warren {

class SystemModals;

// Invites a player who has come back a few times to where the others talk about the game; once on each device, and not
// if he is there already. Ends when he goes on. Without an address there is no such place.
Routine InviteToCommunity(const SystemModals& modals, std::string address);

} // namespace warren
