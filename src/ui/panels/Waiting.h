#pragma once

#include "engine/Event.h"

namespace warren {

// Raised in each frame in which the player can only wait: something is busy, or the next scene isn't ready.
Event<>& OnWaiting();

} // namespace warren
