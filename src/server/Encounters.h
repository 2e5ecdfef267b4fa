#pragma once

#include "backend/records/PlayLevel.h"
#include "level/Level.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>
#include <vector>

// Encounters at the market, where a rabbit and a ring are for sale. They come before every sixth level that is new to a
// player.
namespace warren::Encounters {

// The level that shows the market. Empty if the kingdom has no level "encounter": then there are no encounters.
std::optional<Level> MarketLevel(Database& data);

// The kingdom's other levels that show a market. Their ids are "encounter_2" and so on.
std::vector<Level> OtherMarketLevels(Database& data);

// Call this before the player gets a level. Empty unless an encounter is due. The caller must save the player.
std::optional<Encounter> Meet(const Call& call, Player& player, const std::string& levelId);

// Returns the last encounter again if the player left the game before playing `level`, which comes after the encounter.
std::optional<Encounter> MeetAgain(const Call& call, const Player& player, const PlayLevelResponse& level);

// Starts an encounter now, even if none is due. Empty if nothing is for sale. The caller must save the player.
std::optional<Encounter> Begin(const Call& call, Player& player);

// The player's last encounter, with today's prices and without items that are sold out.
Encounter Last(const Call& call, const Player& player);

} // namespace warren::Encounters
