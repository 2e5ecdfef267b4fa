#pragma once

#include "server/Campaign.h"
#include "server/Players.h"

#include <string>
#include <string_view>

// The player's own way through the kingdom.
namespace warren::CampaignProgress {

// The first that he isn't done with: of those behind this one in its pack, then of its realm, then of all. Empty when
// there is none.
std::string NewLevelAfter(const Call& call, const Campaign& campaign, std::string_view levelId);

// What he has left, unless he has won it: then his journey goes on.
std::string CurrentLevel(const Call& call, const Campaign& campaign, const std::string& lastLevel);

// For whoever is done with a level that others have built. When he comes back he goes on in the kingdom, or with the
// next level of others once he has nothing left to win there.
void GoOnNextTime(const Call& call, Player& player);

} // namespace warren::CampaignProgress
