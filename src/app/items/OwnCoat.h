#pragma once

#include "engine/Component.h"

namespace warren {

// Beside the RigPicture of a rabbit: it is the player's own.
class OwnCoat final : public Component {
public:
    void OnStart() override;
};

} // namespace warren
