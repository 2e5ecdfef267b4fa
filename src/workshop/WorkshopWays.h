/*
 * Overrides two asynchronous BuilderWays calls: creating a level and resuming its building.
 */
#pragma once

#include "shell/BuilderWays.h"

namespace warren {

class WorkshopWays final : public BuilderWays {
public:
    Task<bool> CreateLevel() override;
    Task<std::optional<RequestFailureInfo>> ResumeBuildLevel() override;
};

} // namespace warren
