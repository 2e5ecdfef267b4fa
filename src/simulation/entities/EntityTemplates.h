#pragma once

#include "engine/ObjectTemplates.h"

namespace warren {

// Reads the templates of all entities: first the files in the content folder `entities`, then those in
// `entityOverrides`, which replace templates of the same name. `entityOverrides` isn't shipped.
[[nodiscard]] std::optional<Failure> ReadEntityTemplates(ObjectTemplates& templates);

} // namespace warren
