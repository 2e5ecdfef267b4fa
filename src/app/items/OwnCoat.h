#pragma once

#include "engine/Component.h"

namespace warren {

// Gives the RigPicture on the same object the skin of the player's own rabbit.
class OwnCoat final : public Component {
public:
    void OnStart() override;
};

} // namespace warren
