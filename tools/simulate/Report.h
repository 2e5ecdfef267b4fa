#pragma once

#include <string>

namespace warren {

class HeadlessGame;

// The state of the level as one line of JSON.
std::string Report(HeadlessGame& game, double seconds, const std::string& replayFailure);

} // namespace warren
