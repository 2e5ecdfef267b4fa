#pragma once

#include "engine/Json.h"
#include "level/Level.h"
#include "server/Call.h"

#include <string>
#include <string_view>
#include <vector>

// The game's own levels, as administrators make them. They have no author.
namespace warren::KingdomLevels {

Level Add(const Call& call, const JsonText& level);

// For a new realm, which begins with the look of the first one. Its gates wait for packs. Gives the id.
std::string AddLobby(const Call& call, const std::string& name);

void Rename(const Call& call, const std::string& levelId, const std::string& name);

// Gates of the lobby that lead to nothing there take what no gate leads to yet.
void ConnectGates(const Call& call, const std::string& lobbyId, std::string_view kind,
                  const std::vector<std::string>& targets);

// A copy of the best liked published level that the kingdom doesn't have yet; its id, empty when there is none.
std::string AddBestOfPlayers(const Call& call);

// Players keep what they have, if anything, of a level that nobody has beaten as it is now.
void Publish(const Call& call, const std::string& levelId);

} // namespace warren::KingdomLevels
