#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <span>
#include <vector>

namespace warren {

class LevelEntity;

// Explosions hurt at once, so that chains of them complete within a tick, and show once a tick for each place.
class ExplosionSystem final : public ISyncedUpdatableSystem {
public:
    // Where it exploded in this tick.
    Event<std::span<const Vector2>> onBatchedExplosionsDisplayed;

    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    // Hurts what lies within one tile around the point.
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

    // Of this tick, each once.
    std::vector<Vector2> _centerPoints;

    // Stands for every explosion as what triggers and destroys. It never joins the level.
    LevelEntity* _explosion = nullptr;

    // What is hit may explode itself, within the explosion that hits it. In a long chain some wait until the first
    // explosion is through, or a level full of explosives would exhaust the stack.
    int _nesting = 0;
    std::vector<Hit> _waitingHits;
};

} // namespace warren
