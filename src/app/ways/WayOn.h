#pragma once

#include "engine/Task.h"

#include <string>

namespace warren {

class Component;

// Where the player's journey through the kingdom goes on.
namespace WayOn {

// `KingdomContext::GetNewLevelIdAfter`, once all is known that it depends on. After the lobby of a realm comes what is
// left there. Empty when nothing is, or what he comes from was withdrawn.
Task<std::string> NewLevelAfter(Component& player, std::string levelId);

} // namespace WayOn

} // namespace warren
