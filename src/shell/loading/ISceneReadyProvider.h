#pragma once

namespace warren {

// A component by which a scene says how far it has come in getting ready. It stays hidden until all of them say 1.
class ISceneReadyProvider {
public:
    virtual ~ISceneReadyProvider() = default;
    virtual float PercentComplete() const = 0; // from 0 to 1
};

} // namespace warren
