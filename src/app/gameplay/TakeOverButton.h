#pragma once

#include "engine/Component.h"

namespace warren {

class GameplayManager;
class PlayAids;

// As long as a hint is shown, the player can go on from there by himself.
class TakeOverButton final : public Component {
public:
    // Once there is a level.
    void Watch(const GameplayManager& manager, PlayAids& aids);

    void Update() override;

private:
    const GameplayManager* _manager = nullptr;
};

} // namespace warren
