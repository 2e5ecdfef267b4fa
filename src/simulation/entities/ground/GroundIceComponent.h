#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A sheet of ice. The ground under it stays slippery until the sheet is destroyed, even if the ice has thawed.
class GroundIceComponent : public EntityComponent, public IEnvironmentAddListener, public IEnvironmentRemoveListener {
public:
    void OnCreate() override;

    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

private:
    void SetGroundSlippery(bool isSlippery);
    void OnThaw();
};

} // namespace warren
