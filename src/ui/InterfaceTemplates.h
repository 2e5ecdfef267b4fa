#pragma once

#include "engine/ComponentTypes.h"
#include "engine/ObjectTemplates.h"

namespace warren {

// Registers the component classes that the interface's templates may name. Other modules register the classes of their
// own screens.
void AddInterfaceTypes(ComponentTypes& types);

// Reads the styles from `content/ui/styles.json`, and the templates from all other files there except the palette.
// `templates` must have been created with "Element" as the component of every object.
[[nodiscard]] std::optional<Failure> ReadInterfaceTemplates(ObjectTemplates& templates);

} // namespace warren
