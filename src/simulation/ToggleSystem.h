#pragma once

#include "simulation/ISyncedUpdatableSystem.h"

#include <string>
#include <vector>

namespace warren {

class LevelEntity;

// Carries out the toggles that switches and engines request. Two requests for the same entity in one tick cancel each
// other, so only an odd number of requests toggles it, and only once.
class ToggleSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void QueueToggle(const LevelEntity& toggled, const LevelEntity& toggler);

    void SyncedUpdate() override;
    void ResetSystem() override { _requests.clear(); }

private:
    struct Request {
        std::string toggledId;
        std::string togglerId; // the first entity that requested the toggle
        int count = 0;
    };

    std::vector<Request> _requests; // in the order of the first request for each entity
};

} // namespace warren
