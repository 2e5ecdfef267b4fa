#pragma once

#include "engine/ComponentTypes.h"

namespace warren {

// Every component that a display template can name.
const ComponentTypes& ViewComponentTypes();

} // namespace warren
