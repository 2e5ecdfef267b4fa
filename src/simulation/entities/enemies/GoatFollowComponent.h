#pragma once

#include "simulation/entities/enemies/FollowComponent.h"

namespace warren {

// Walks up to its target and faces it. The attack sensor then starts the attack.
class GoatFollowComponent final : public FollowComponent {
public:
    void ExecuteActionForPath() override;

protected:
    void OnFollowedEntityWillMove(const MoveOperation& operation) override;

private:
    // Whether the goat is next to its target, or its way is blocked.
    bool IsAtEndOfWalk() const;
};

} // namespace warren
