#pragma once

#include "entities/EntityComponent.h"

namespace warren {

// A sheet of ice that makes its ground slippery until it is destroyed; thawing alone doesn't.
class GroundIceComponent : public EntityComponent, public IEnvironmentAddListener {
public:
    void OnCreate() override;
    void OnPool() override;

    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;

private:
    void OnFreezeChanged(bool isFrozen);
    void OnDidDestroy();
};

} // namespace warren
