#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A sheet of ice that makes its ground slippery until it is destroyed; thawing alone doesn't.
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
