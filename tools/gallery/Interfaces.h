#pragma once

#include "engine/graphics/Image.h"
#include "level/Theme.h"
#include "presentation/GameWindow.h"

#include <string>
#include <vector>

namespace warren {

// Draws pages of the interface side by side, in front of a level. `size` is that of the screen, such as "380x736".
// Without `names`, draws all controls in all states, all rows and all pages. Prints layout errors.
Result<Image> DrawInterface(GameWindow& window, Theme theme, const std::string& language, const std::string& size,
                            const std::vector<std::string>& names);

} // namespace warren
