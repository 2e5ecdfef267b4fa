#pragma once

#include "engine/Component.h"

namespace warren {

// Shows or hides what all containers of a level hold. Stands beside its LevelView.
class ContainerSystem final : public Component {
public:
    bool IsDisplayingItems() const { return _isDisplayingItems; }

    void DisplayContainerItems() { _isDisplayingItems = true; }
    void HideContainerItems() { _isDisplayingItems = false; }
    void ToggleDisplay() { _isDisplayingItems = !_isDisplayingItems; }

private:
    bool _isDisplayingItems = true;
};

} // namespace warren
