#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Base class of all enemies. An enemy to which the level gives an element wears the crown of that element.
class EnemyComponent : public EntityComponent {
public:
    void OnUnpooled() override;
};

} // namespace warren
