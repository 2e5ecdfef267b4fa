/*
 * Gives an enemy a reaction to pushes, registered at creation.
 */
#pragma once

#include "simulation/entities/ground/EnemyComponent.h"

namespace warren {

class GoatComponent : public EnemyComponent {
public:
    void OnCreate() override;

private:
    void OnPush(LevelEntity& other);
};

} // namespace warren
