#pragma once

#include "engine/ObjectTemplates.h"

namespace warren {

// The templates of all entities, from content/entities. Read on first use; a fault in them is reported and ends the
// program, since nothing could be played.
const ObjectTemplates& EntityTemplates();

} // namespace warren
