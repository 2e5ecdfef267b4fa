#pragma once

#include "backend/records/User.h"
#include "ui/ScrollList.h"

#include <string>

namespace warren {

// Another player, with his rabbit. A press leads to his page.
class ZiduzezoUserCell final : public CellView {
public:
    // `location` is where the row stands, for what is noted about the player's way.
    void Configure(const ZiduzezoUser& user, const std::string& location);
};

} // namespace warren
