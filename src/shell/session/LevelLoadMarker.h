#pragma once

#include "engine/Task.h"

#include <string>

namespace warren {

class RemoteBugReportManager;

// Stands in the data folder while a level is being set up. If that ends the program, the next one finds it.
namespace LevelLoadMarker {

void Set(const std::string& levelId);
void Remove();
bool IsThere();

// Tells the backend of the level that is still marked, if any. True when there was one.
Task<bool> Report(RemoteBugReportManager& reports);

} // namespace LevelLoadMarker

} // namespace warren
