#pragma once

#include "ui/Toggle.h"

#include <vector>

namespace warren {

// Reports which of its toggles is on, and the index of that toggle. Used for tabs and filters. All toggles on objects
// below this one belong to the group.
class EventToggleGroup final : public Component {
public:
    // The group, the toggle that is on, and its index in `Toggles()`, which is -1 for a toggle that was added later.
    using ToggleGroupEvent = Event<ToggleGroup&, Toggle&, int>;
    ToggleGroupEvent onActiveTogglesChanged;

    const std::vector<Ref<Toggle>>& Toggles() const { return _toggles; }

    // Switches a toggle on. Raises `onActiveTogglesChanged` even if the toggle is already on.
    void ActivateToggleIndex(int index);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Tell();

    std::vector<Ref<Toggle>> _toggles;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
