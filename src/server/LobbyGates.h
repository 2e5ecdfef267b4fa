#pragma once

#include "level/Level.h"

#include <string>
#include <string_view>
#include <vector>

// The gates of a lobby. Where one leads says its id: "realm.forest".
namespace warren::LobbyGates {

inline constexpr std::string_view ToRealm = "realm.";
inline constexpr std::string_view ToLevelPack = "level_pack.";

// What gates of that kind lead to.
std::vector<std::string> Targets(const Level& lobby, std::string_view kind);

// Gates that lead to none of the targets take, from west to east, those to which no gate leads yet; what is left of
// them leads nowhere. False when there was nothing to do.
bool Connect(Level& lobby, std::string_view kind, const std::vector<std::string>& targets);

} // namespace warren::LobbyGates
