#pragma once

#include "ui/pullout/PulloutPageContent.h"

#include <string>

namespace warren {

class TabbedPageContent;

// The content of a tab. It is destroyed when another tab is opened.
class SubPageContent : public PulloutPageContent {
public:
    // The name of the page in recorded events, without "_PAGE".
    virtual std::string PageEventId() const = 0;

    TabbedPageContent* GetTabbedPageContent() const;

    // Overrides must call this first.
    void OnStart() override;
};

} // namespace warren
