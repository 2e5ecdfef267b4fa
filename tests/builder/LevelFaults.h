#pragma once

#include <string>

// What an edit could get wrong, in words; empty when nothing is.
namespace warren {

class LevelDefinition;
class LevelEnvironment;

std::string FindLooseLink(const LevelDefinition& definition);

// Between the entities of one level.
std::string FindDifference(const LevelEnvironment& found, const LevelEnvironment& wanted);

} // namespace warren
