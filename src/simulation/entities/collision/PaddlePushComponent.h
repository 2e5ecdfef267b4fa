#pragma once

#include "simulation/entities/collision/PushComponent.h"

namespace warren {

// The paddle of a piston pushes entities that stand on the tile to which it extends.
class PaddlePushComponent final : public PushComponent {
public:
    bool ShouldPushEntity(const LevelEntity& other) const override;
    std::shared_ptr<MoveOperation> MoveOperationForPush(LevelEntity& other) const override;

    bool PositionIsWithinPushPath(Vector2 position) const;

private:
    bool EntityIsWithinPushPath(const LevelEntity& other) const;
};

} // namespace warren
