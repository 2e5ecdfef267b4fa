#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <span>
#include <vector>

namespace warren {

class LevelEntity;

// Explosions do their damage immediately, so that chain reactions finish within a tick. They are displayed at the end
// of the tick, once for each position.
class ExplosionSystem final : public ISyncedUpdatableSystem {
public:
    // Raised at the end of a tick with the positions of all its explosions.
    Event<std::span<const Vector2>> onBatchedExplosionsDisplayed;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    // Damages everything on a tile-sized area around the centre.
    void ExplodeTile(Vector2 center, LevelEntity& explodingEntity);

    void SyncedUpdate() override;
    void ResetSystem() override;

private:
    struct Hit {
        LivingEntity entity;
        Vector2 origin;
    };

    void MakeExplosion();
    void ExplodeEntity(LevelEntity& entity, LevelEntity& explodingEntity);
    void HurtEntity(const Hit& hit);
    void DisplayExplosion(Vector2 center) const;

    // The positions of this tick's explosions, without duplicates.
    std::vector<Vector2> _centerPoints;

    // The entity that is passed as the cause when any explosion triggers or destroys an entity. It never joins the
    // level.
    LevelEntity* _explosion = nullptr;

    // An entity that is hit may explode, too, which happens within the first explosion. If explosions are
    // nested too deeply, further hits wait until the first one is finished. Otherwise a level full of
    // explosives would overflow the stack.
    int _nesting = 0;
    std::vector<Hit> _waitingHits;
};

} // namespace warren
