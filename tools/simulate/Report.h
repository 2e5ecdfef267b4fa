#pragma once

#include <string>

namespace warren {

class LevelGame;
class Scene;

// The state of the level as one line of JSON.
std::string Report(LevelGame& game, double seconds, const std::string& replayFailure);

// How many entities of each kind were created, and how many of them are unused.
std::string PoolSummary(const Scene& scene);

} // namespace warren
