#pragma once

#include "core/Direction.h"
#include "engine/Component.h"

namespace warren {

class KeyListenerManager;

// On which side of its control the pointer stands; None keeps it away.
class SelectableUI final : public Component {
public:
    Direction displaySide = Direction::West;

    static const Record<SelectableUI>& Settings();
};

// The pointer that shows players with a keyboard or a controller which control is selected. Made once, from the
// template "selection_pointer", right below the canvas.
class SelectableUIManager final : public Component {
public:
    void LateUpdate() override;

private:
    Ref<KeyListenerManager> _keys;
    double _seconds = 0;
};

} // namespace warren
