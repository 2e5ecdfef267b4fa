#pragma once

#include "core/SceneObjectExtensions.h"
#include "ui/EventToggleGroup.h"

namespace warren {

// A choice between no and yes. The first toggle means no, the second yes.
class BooleanToggleGroup final : public Component {
public:
    Event<bool> onBooleanChanged;

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool isOn) { GetGroup().ActivateToggleIndex(isOn ? 1 : 0); }

    void OnCreate() override {
        GetGroup().onActiveTogglesChanged.AddForever([this](ToggleGroup&, Toggle&, int index) {
            _isOn = index == 1;
            onBooleanChanged.Raise(_isOn);
        });
    }

private:
    EventToggleGroup& GetGroup() { return SceneObjectExtensions::AddComponentIfMissing<EventToggleGroup>(Owner()); }

    bool _isOn = false;
};

} // namespace warren
