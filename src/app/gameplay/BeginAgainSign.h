#pragma once

#include "engine/Component.h"
#include "play/VainHops.h"

namespace warren {

class GameplayManager;

// Points out the button that begins the level again, on which it stands, to whoever hops about in vain.
class BeginAgainSign final : public Component {
public:
    // Once there is a level.
    void Watch(GameplayManager& manager);

    void Update() override;

private:
    Routine Beckon();

    GameplayManager* _manager = nullptr;
    VainHops _hops;
    bool _isShown = false;
    RoutineHandle _beckoning;
};

} // namespace warren
