#pragma once

#include "entities/enemies/FollowComponent.h"

namespace warren {

// Walks up to whom it follows and faces it; its sensor starts the attack.
class GoatFollowComponent final : public FollowComponent {
public:
    void ExecuteActionForPath() override;

protected:
    void OnFollowedEntityWillMove(MoveOperation& moveOperation) override;

private:
    bool IsNextToTargetOrStopped() const;
};

} // namespace warren
