#pragma once

#include <string>

namespace warren {

class LevelDefinition;

// Draws the level as text, north up: two characters per cell, and a legend. The second character is an arrow if the
// object on top doesn't face north.
std::string LevelPicture(const LevelDefinition& level);

} // namespace warren
