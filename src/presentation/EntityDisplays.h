#pragma once

namespace warren {

class ObjectTemplates;

// What each kind of entity looks like: the templates of `content/displays`, made of view components. A LevelView is
// given them, so that it needn't know its own parts.
const ObjectTemplates& EntityDisplays();

} // namespace warren
