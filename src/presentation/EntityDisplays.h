#pragma once

namespace warren {

class ObjectTemplates;

// The templates of `content/displays`: which view components draw each kind of entity. They are passed to LevelView,
// which needn't know these components.
const ObjectTemplates& EntityDisplays();

} // namespace warren
