#pragma once

#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Carries out the destruction of entities. First, the entity is disabled and unlinked, and may explode. When its death
// animation has ended, the entity is removed from the level.
class DestroySystem final : public ISyncedUpdatableSystem {
public:
    LevelEntityEvent2 onEntityWillDestroy;
    LevelEntityEvent2 onEntityDidDestroy;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void EntityWillDestroy(LevelEntity& destroyer, LevelEntity& entity);

    // Does nothing if the entity has already left its level.
    void EntityDidDestroy(LevelEntity& destroyer, LevelEntity& entity);

    void SyncedUpdate() override;

private:
    struct Removal {
        LevelEntity* destroyer;
        LivingEntity entity;
    };

    void Remove(const Removal& removal);

    // Not cleared by ResetSystem(), because entities that died while the level was being built must still be removed.
    std::vector<Removal> _removals;
};

} // namespace warren
