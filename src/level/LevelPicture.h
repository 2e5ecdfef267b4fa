#pragma once

#include <string>

namespace warren {

class LevelDefinition;

// The level as text for a person, north up: two characters a cell, and a legend of what they stand for. An arrow after
// a letter tells which way an object faces that does not face north.
std::string LevelPicture(const LevelDefinition& level);

} // namespace warren
