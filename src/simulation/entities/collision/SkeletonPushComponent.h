#pragma once

#include "simulation/entities/collision/PushComponent.h"

namespace warren {

// A skeleton pushes characters only while it slips.
class SkeletonPushComponent final : public PushComponent {
public:
    bool ShouldPushEntity(const LevelEntity& other) const override;
};

} // namespace warren
