#pragma once

#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Carries out the death of entities. When one begins to be destroyed it is silenced, unlinked and blown up at once;
// when its death animation has ended, it leaves the level with the next update.
class DestroySystem final : public ISyncedUpdatableSystem {
public:
    LevelEntityEvent2 onEntityWillDestroy;
    LevelEntityEvent2 onEntityDidDestroy;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void EntityWillDestroy(LevelEntity& destroyer, LevelEntity& entity);

    // Harmless for one that has left its level.
    void EntityDidDestroy(LevelEntity& destroyer, LevelEntity& entity);

    void SyncedUpdate() override;

private:
    struct Removal {
        LevelEntity* destroyer;
        LivingEntity entity;
    };

    void Remove(const Removal& removal);

    // Stay over a set-up, since what died while the level was built still has to go.
    std::vector<Removal> _removals;
};

} // namespace warren
