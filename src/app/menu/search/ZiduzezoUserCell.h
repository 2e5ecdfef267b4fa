#pragma once

#include "backend/records/User.h"
#include "ui/ScrollList.h"

namespace warren {

// Another player, with his rabbit.
class ZiduzezoUserCell final : public CellView {
public:
    void Configure(const ZiduzezoUser& user) const;
};

} // namespace warren
