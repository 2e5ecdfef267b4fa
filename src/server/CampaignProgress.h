#pragma once

#include "server/Campaign.h"
#include "server/Players.h"

#include <string>
#include <string_view>

// Finds the kingdom level that a player gets next.
namespace warren::CampaignProgress {

// The next level that the player has neither won nor skipped: in the rest of this level's pack, then in its realm, then
// in the other realms. Empty if there is none.
std::string NewLevelAfter(const Call& call, const Campaign& campaign, std::string_view levelId);

// The level with which the player continues: `lastLevel`, or the next new level if the player has won it. Returns the
// kingdom's first level if players can't reach `lastLevel` any more.
std::string CurrentLevel(const Call& call, const Campaign& campaign, const std::string& lastLevel);

// Call this when the player has finished a level of the community. At the next start, the game continues in the
// kingdom, or with the community's levels if no kingdom level is left. The caller must save the player.
void ContinueInKingdomNextTime(const Call& call, Player& player);

} // namespace warren::CampaignProgress
