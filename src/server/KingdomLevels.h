#pragma once

#include "engine/Json.h"
#include "level/Level.h"
#include "server/Call.h"

#include <string>
#include <string_view>
#include <vector>

// The levels of the kingdom, which administrators build. They have no owner.
namespace warren::KingdomLevels {

Level Add(const Call& call, const JsonText& level);

// Creates the lobby of a new realm as a copy of the first realm's lobby. Returns its id. ConnectGates() must then
// connect its gates.
std::string AddLobby(const Call& call, const std::string& name);

void Rename(const Call& call, const std::string& levelId, const std::string& name);

// Connects the lobby's unused gates to targets that have no gate yet. A gate is unused if it leads to none of the
// `targets`.
void ConnectGates(const Call& call, const std::string& lobbyId, std::string_view kind,
                  const std::vector<std::string>& targets);

// Copies the best rated published level that the kingdom doesn't have yet. Returns the id of the copy. Empty if there
// is no such level.
std::string AddBestOfPlayers(const Call& call);

// Publishes the level's draft. If nobody has won it yet, players keep the published version, if there is one. Throws a
// refusal for a lobby that isn't ready.
void Publish(const Call& call, const std::string& levelId);

} // namespace warren::KingdomLevels
