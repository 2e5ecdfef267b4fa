#pragma once

#include "engine/ComponentTypes.h"
#include "engine/ObjectTemplates.h"

namespace warren {

// Registers the component classes that the interface's templates may name. Modules with screens of their own add
// theirs.
void AddInterfaceTypes(ComponentTypes& types);

// All files of `content/ui`: "styles.json" says how things look, "palette.json" holds the colours, and every other file
// holds templates. They are to be made with "Element" as the component of every object.
[[nodiscard]] std::optional<Failure> ReadInterfaceTemplates(ObjectTemplates& templates);

} // namespace warren
