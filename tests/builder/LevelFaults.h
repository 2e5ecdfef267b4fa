#pragma once

#include <string>

// Each function describes the first fault that it finds, or returns an empty string.
namespace warren {

class LevelDefinition;
class LevelEnvironment;

std::string FindLooseLink(const LevelDefinition& definition);

// Compares the entities of two games that should show the same level.
std::string FindDifference(const LevelEnvironment& found, const LevelEnvironment& wanted);

} // namespace warren
