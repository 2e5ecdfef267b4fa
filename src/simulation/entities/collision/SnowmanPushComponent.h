#pragma once

#include "simulation/entities/collision/PushComponent.h"

namespace warren {

// A moving snowman throws other entities ahead of it, even if they are just recoiling from something.
class SnowmanPushComponent final : public PushComponent {
public:
    bool ShouldPushEntity(const LevelEntity& other) const override;
    std::shared_ptr<MoveOperation> MoveOperationForPush(LevelEntity& other) const override;

private:
    Direction DirectionForPush(const LevelEntity& other) const;
};

} // namespace warren
