#pragma once

#include <string>

namespace warren {

class LevelGame;

// The state of the level as one line of JSON.
std::string Report(LevelGame& game, double seconds, const std::string& replayFailure);

} // namespace warren
