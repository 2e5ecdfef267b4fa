#pragma once

#include "engine/Component.h"

namespace warren {

class GameplayManager;

// As long as a hint is shown, says at its button that the player can go on from there by himself.
class TakeOverSign final : public Component {
public:
    // Once there is a level.
    void Watch(const GameplayManager& manager) { _manager = &manager; }

    void Update() override;

private:
    const GameplayManager* _manager = nullptr;
    bool _isShown = false;
};

} // namespace warren
