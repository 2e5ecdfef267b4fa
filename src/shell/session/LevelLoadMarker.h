#pragma once

#include "engine/Task.h"

#include <string>

namespace warren {

class RemoteBugReportManager;

// A file that exists while a level is being set up. If the game crashes during that time, the next start finds the
// file.
namespace LevelLoadMarker {

void Set(const std::string& levelId);
void Remove();
bool IsThere();

// Reports the marked level to the backend. Returns false if there is no marker.
Task<bool> Report(RemoteBugReportManager& reports);

} // namespace LevelLoadMarker

} // namespace warren
