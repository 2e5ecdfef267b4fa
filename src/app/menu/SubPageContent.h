#pragma once

#include "ui/pullout/PulloutPageContent.h"

#include <string>

namespace warren {

class TabbedPageContent;

// What a tab of a page shows. It lives until another tab is opened.
class SubPageContent : public PulloutPageContent {
public:
    // Names it in what is noted about the player's way.
    virtual std::string PageEventId() const = 0;

    TabbedPageContent* GetTabbedPageContent() const;

    // Whoever overrides it calls it first.
    void OnStart() override;
};

} // namespace warren
