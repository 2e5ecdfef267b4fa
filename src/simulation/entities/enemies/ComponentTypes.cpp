/*
 * Registers the attack, follow, sensor, cost and saw components of enemies in a ComponentTypes
 * table, pairing each class with a string key spelled like the class.
 */
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/enemies/FollowCostComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/enemies/GoatAttackComponent.h"
#include "simulation/entities/enemies/GoatFollowComponent.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"
#include "simulation/entities/enemies/SawComponent.h"
#include "simulation/entities/enemies/SnowmanAttackComponent.h"
#include "simulation/entities/enemies/SnowmanFollowComponent.h"
#include "simulation/entities/enemies/SpikesAttackComponent.h"
#include "simulation/entities/enemies/TurretAttackComponent.h"

namespace warren {

void AddEnemyComponents(ComponentTypes& types) {
    // The keys are plain literals, so renaming a class leaves its key as it was. FollowComponent
    // has no entry because its ExecuteActionForPath() is pure virtual and it can't be instantiated
    // itself.
    types.Add<AttackComponent>("AttackComponent");
    types.Add<GoatAttackComponent>("GoatAttackComponent");
    types.Add<SnowmanAttackComponent>("SnowmanAttackComponent");
    types.Add<SpikesAttackComponent>("SpikesAttackComponent");
    types.Add<TurretAttackComponent>("TurretAttackComponent");
    types.Add<AttackSensor>("AttackSensor");
    types.Add<GoatFollowComponent>("GoatFollowComponent");
    types.Add<SnowmanFollowComponent>("SnowmanFollowComponent");
    types.Add<FollowSensor>("FollowSensor");
    types.Add<FollowCostComponent>("FollowCostComponent");
    // This class and SpikesCostComponent are declared in FollowCostComponent.h and replace the
    // CurrentCost() of their base class with rules of their own.
    types.Add<ElementalCostComponent>("ElementalCostComponent");
    types.Add<SpikesCostComponent>("SpikesCostComponent");
    types.Add<SawComponent>("SawComponent");
    types.Add<RotatingSawComponent>("RotatingSawComponent");
}

} // namespace warren
