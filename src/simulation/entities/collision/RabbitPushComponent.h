#pragma once

#include "simulation/entities/collision/PushComponent.h"

namespace warren {

// A rabbit that pushes a charmed snowman makes it charge.
class RabbitPushComponent final : public PushComponent {
protected:
    void QueuePushOperation(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation) override;
};

} // namespace warren
