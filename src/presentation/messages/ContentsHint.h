#pragma once

#include "engine/Component.h"

namespace warren {

// Whoever first pushes or climbs a crate with something inside reads that it has to break. Once is enough, however
// often he tries the level. Stands beside the LevelMessages.
class ContentsHint final : public Component {
public:
    void LateUpdate() override;

private:
    bool _isGiven = false;
};

} // namespace warren
