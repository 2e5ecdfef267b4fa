#pragma once

#include "engine/Routine.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

class PageLoader;
struct GetNewsUpdatesResponse;

// News about the game, the newest first.
class NewsPageContent final : public PulloutPageContent {
public:
    void OnStart() override;

private:
    Routine Fetch();
    void Show(const GetNewsUpdatesResponse& response) const;

    PageLoader* _loader = nullptr;
};

} // namespace warren
