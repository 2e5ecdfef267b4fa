#pragma once

#include "backend/records/PlayLevel.h"
#include "level/Level.h"
#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>
#include <vector>

// A rabbit and a ring for sale, before every sixth level that is new to a player.
namespace warren::Encounters {

// Where they are met. There are none as long as the game's own levels have no "encounter".
std::optional<Level> MarketLevel(Database& data);

// Elsewhere in the kingdom: "encounter_2" and so on.
std::vector<Level> OtherMarketLevels(Database& data);

// For a player who is about to get a level, perhaps for the first time; it is for the caller to save him.
std::optional<Encounter> Meet(const Call& call, Player& player, const std::string& levelId);

// For a player who left the game at the market: his last encounter, until he has played the level behind it.
std::optional<Encounter> MeetAgain(const Call& call, const Player& player, const PlayLevelResponse& level);

// At once. There is none while nothing is for sale.
std::optional<Encounter> Begin(const Call& call, Player& player);

// His last one, with the prices of now and without what is sold out.
Encounter Last(const Call& call, const Player& player);

} // namespace warren::Encounters
