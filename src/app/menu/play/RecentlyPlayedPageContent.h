#pragma once

#include "backend/records/PlayLevel.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string>

namespace warren {

class PageLoader;

// The levels of other players that the player has played lately.
class RecentlyPlayedPageContent final : public PulloutPageContent {
public:
    void OnStart() override;

private:
    Routine FetchData();
    void Show();
    void OnUsernamePressed(const ZiduzezoUser& user);

    GetRecentlyPlayedResponse _response;
    PageLoader* _loader = nullptr;
};

} // namespace warren
