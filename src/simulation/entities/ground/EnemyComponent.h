#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// What all enemies share: one placed with an element wears its crown.
class EnemyComponent : public EntityComponent {
public:
    void OnUnpooled() override;
};

} // namespace warren
