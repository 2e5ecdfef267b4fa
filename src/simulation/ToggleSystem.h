#pragma once

#include "simulation/ISyncedUpdatableSystem.h"

#include <string>
#include <vector>

namespace warren {

class LevelEntity;

// Toggles what switches and engines ask for. Of two requests for one entity in a tick the second takes back the first,
// so only an odd number of them toggles it, once.
class ToggleSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void QueueToggle(const LevelEntity& toggled, const LevelEntity& toggler);

    void SyncedUpdate() override;
    void ResetSystem() override { _requests.clear(); }

private:
    struct Request {
        std::string toggledId;
        std::string togglerId; // the first who asked
        int count = 0;
    };

    std::vector<Request> _requests; // in the order in which they were first asked for
};

} // namespace warren
