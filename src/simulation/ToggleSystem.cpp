#include "simulation/ToggleSystem.h"

#include "core/Logger.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

void ToggleSystem::QueueToggle(const LevelEntity& toggled, const LevelEntity& toggler) {
    if (!toggled.toggleComponent) {
        LogWarning(*this, "Can't be toggled: " + toggled.entityName);
        return;
    }
    const auto request = std::ranges::find(_requests, toggled.Id(), &Request::toggledId);
    if (request != _requests.end())
        ++request->count;
    else
        _requests.push_back({toggled.Id(), toggler.Id(), 1});
}

// A toggle may request toggles of other entities. If an earlier request for the same entity still waits in this loop,
// the new one is counted with it. Otherwise the new request is carried out in the next tick.
void ToggleSystem::SyncedUpdate() {
    const size_t count = _requests.size();
    for (size_t i = 0; i < count; ++i) {
        const Request request = std::exchange(_requests[i], {});
        if (request.count % 2 == 0)
            continue;
        if (const LevelEntity* toggled = environment.EntityWithObjectId(request.toggledId))
            toggled->toggleComponent->ToggleByEntity(environment.EntityWithObjectId(request.togglerId));
    }
    _requests.erase(_requests.begin(), _requests.begin() + static_cast<ptrdiff_t>(count));
}

} // namespace warren
