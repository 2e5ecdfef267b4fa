#pragma once

#include "engine/ObjectTemplates.h"

namespace warren {

// The templates of all entities: every file in the folder `entities` of the content.
[[nodiscard]] std::optional<Failure> ReadEntityTemplates(ObjectTemplates& templates);

} // namespace warren
