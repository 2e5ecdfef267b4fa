#pragma once

#include "engine/ObjectTemplates.h"

namespace warren {

// The templates of all entities: every file in the folder `entities` of the content, then those in `entityOverrides`,
// which replace templates of the same name. Nothing in the second folder ships.
[[nodiscard]] std::optional<Failure> ReadEntityTemplates(ObjectTemplates& templates);

} // namespace warren
