#pragma once

#include "core/Direction.h"
#include "engine/Component.h"

namespace warren {

class KeyListenerManager;

// Sets on which side of a control the selection pointer appears. `None` hides it.
class SelectableUI final : public Component {
public:
    Direction displaySide = Direction::West;

    static const Record<SelectableUI>& Settings();
};

// The pointer that shows players with a keyboard or controller which control is selected. Created once, from the
// template "selection_pointer", as a direct child of the canvas.
class SelectableUIManager final : public Component {
public:
    void LateUpdate() override;

private:
    Ref<KeyListenerManager> _keys;
    double _seconds = 0;
};

} // namespace warren
