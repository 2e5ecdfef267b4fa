#pragma once

#include "level/Level.h"

#include <string>
#include <string_view>
#include <vector>

// The gates of a lobby. A gate's id tells where it leads: "realm.forest".
namespace warren::LobbyGates {

inline constexpr std::string_view ToRealm = "realm.";
inline constexpr std::string_view ToLevelPack = "level_pack.";

// The ids of the realms or level packs to which the lobby's gates lead.
std::vector<std::string> Targets(const Level& lobby, std::string_view kind);

// Connects unused gates, from west to east, to targets that have no gate yet. A gate is unused if it leads to none of
// the `targets`. If there are too few targets, the remaining gates lead nowhere. Returns false if nothing has changed.
bool Connect(Level& lobby, std::string_view kind, const std::vector<std::string>& targets);

} // namespace warren::LobbyGates
