#pragma once

#include "engine/graphics/Image.h"
#include "level/Theme.h"
#include "presentation/GameWindow.h"

#include <string>
#include <vector>

namespace warren {

// Screens of a size like "380x736" beside each other, over a level of the theme: all buttons and all controls in their
// states, all rows, then every template that is a page. Names choose some of them. Writes down what is wrong with them.
Result<Image> DrawInterface(GameWindow& window, Theme theme, const std::string& language, const std::string& size,
                            const std::vector<std::string>& names);

} // namespace warren
