#pragma once

#include "backend/records/User.h"
#include "ui/ScrollList.h"

#include <string>

namespace warren {

// A row with a player's name and rabbit. Pressing it opens the player's page.
class ZiduzezoUserCell final : public CellView {
public:
    // `location` names the page with this row in recorded events.
    void Configure(const ZiduzezoUser& user, const std::string& location);
};

} // namespace warren
