#pragma once

#include "engine/Event.h"

namespace warren {

// Each frame in which the player can do nothing but wait: something is busy, or the next scene isn't there.
Event<>& OnWaiting();

} // namespace warren
