#pragma once

#include "simulation/entities/enemies/FollowComponent.h"

namespace warren {

// Walks up to whom it follows and faces it; its sensor starts the attack.
class GoatFollowComponent final : public FollowComponent {
public:
    void ExecuteActionForPath() override;

protected:
    void OnFollowedEntityWillMove(const MoveOperation& operation) override;

private:
    // Next to its target, or cut off from it.
    bool IsAtEndOfWalk() const;
};

} // namespace warren
