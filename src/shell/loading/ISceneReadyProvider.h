#pragma once

namespace warren {

// A component that tells how far a scene has loaded. The scene stays hidden until all such components return 1.
class ISceneReadyProvider {
public:
    virtual ~ISceneReadyProvider() = default;
    virtual float PercentComplete() const = 0; // from 0 to 1
};

} // namespace warren
