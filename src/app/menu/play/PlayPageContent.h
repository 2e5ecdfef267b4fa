#pragma once

#include "app/menu/TabbedPageContent.h"

namespace warren {

// Everything that there is to play: the levels of the kingdom, and those of other players.
class PlayPageContent final : public TabbedPageContent {
public:
    void OnCreate() override;
    void OnStart() override;
};

} // namespace warren
