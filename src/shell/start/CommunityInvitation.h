#pragma once

#include "engine/Routine.h"

#include <string>

namespace warren {

class SystemModals;

// Invites players who have returned a few times to the community's chat: once per device, and not if the player has
// already joined. Ends when the player closes the message. Does nothing if `address` is empty.
Routine InviteToCommunity(const SystemModals& modals, std::string address);

} // namespace warren
