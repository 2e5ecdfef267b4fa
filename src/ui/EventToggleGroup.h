#pragma once

#include "ui/Toggle.h"

#include <vector>

namespace warren {

// Tells which of its toggles is on, with its place among them: tabs and filters listen to it. Its toggles are those
// below it.
class EventToggleGroup final : public Component {
public:
    // The group, the toggle that is on, and its index; -1 for one that isn't listed.
    using ToggleGroupEvent = Event<ToggleGroup&, Toggle&, int>;
    ToggleGroupEvent onActiveTogglesChanged;

    const std::vector<Ref<Toggle>>& Toggles() const { return _toggles; }

    // One that is on already tells again.
    void ActivateToggleIndex(int index);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Tell();

    std::vector<Ref<Toggle>> _toggles;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
