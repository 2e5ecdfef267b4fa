/*
 * Registers the enemies' attack, follow, cost and saw components, each type paired with the text
 * that names it. The compiler doesn't compare the text with the type, so a misspelt or copied name
 * still builds; when a class is renamed, its text stays as it was until somebody changes it too.
 */
#include "entities/EntityComponentTypes.h"
#include "entities/enemies/AttackSensor.h"
#include "entities/enemies/FollowCostComponent.h"
#include "entities/enemies/FollowSensor.h"
#include "entities/enemies/GoatAttackComponent.h"
#include "entities/enemies/GoatFollowComponent.h"
#include "entities/enemies/RotatingSawComponent.h"
#include "entities/enemies/SawComponent.h"
#include "entities/enemies/SnowmanAttackComponent.h"
#include "entities/enemies/SnowmanFollowComponent.h"
#include "entities/enemies/SpikesAttackComponent.h"
#include "entities/enemies/TurretAttackComponent.h"

namespace warren {

void AddEnemyComponents(ComponentTypes& types) {
    types.Add<AttackComponent>("AttackComponent");
    types.Add<GoatAttackComponent>("GoatAttackComponent");
    types.Add<SnowmanAttackComponent>("SnowmanAttackComponent");
    types.Add<SpikesAttackComponent>("SpikesAttackComponent");
    types.Add<TurretAttackComponent>("TurretAttackComponent");
    types.Add<AttackSensor>("AttackSensor");
    // FollowComponent itself can't be listed as AttackComponent is: its ExecuteActionForPath is
    // pure virtual, so no object of it can be made. Only followers that define it, like this one,
    // can.
    types.Add<GoatFollowComponent>("GoatFollowComponent");
    types.Add<SnowmanFollowComponent>("SnowmanFollowComponent");
    types.Add<FollowSensor>("FollowSensor");
    types.Add<FollowCostComponent>("FollowCostComponent");
    types.Add<ElementalCostComponent>("ElementalCostComponent");
    types.Add<SpikesCostComponent>("SpikesCostComponent");
    types.Add<SawComponent>("SawComponent");
    types.Add<RotatingSawComponent>("RotatingSawComponent");
}

} // namespace warren
