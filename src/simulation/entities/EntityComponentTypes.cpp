/*
 * Builds the table that maps names to component classes, from the two classes named here and those
 * that each folder adds.
 */
#include "simulation/entities/EntityComponentTypes.h"

#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

const ComponentTypes& EntityComponentTypes() {
    // The lambda runs once, on the first call. Later calls return the same table, so references to
    // it stay valid.
    static const ComponentTypes All = [] {
        ComponentTypes types;
        types.Add<LevelEntity>("LevelEntity");
        types.Add<ColliderComponent>("ColliderComponent");
        AddMovementComponents(types);
        AddGroundComponents(types);
        AddCollisionComponents(types);
        AddDestructionComponents(types);
        AddEnemyComponents(types);
        AddMachineComponents(types);
        AddItemComponents(types);
        AddAnimationComponents(types);
        return types;
    }();
    return All;
}

} // namespace warren
