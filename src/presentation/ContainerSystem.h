#pragma once

#include "engine/Component.h"

namespace warren {

// Shows or hides the contents of all containers in a level. Belongs to the same object as the LevelView.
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
