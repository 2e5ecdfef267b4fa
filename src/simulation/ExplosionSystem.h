#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/SimulationSystem.h"

#include <span>
#include <vector>

namespace warren {

class LevelEntity;

// Explosions hurt at once, so that chains of them complete within a tick, and show once a tick for each place.
class ExplosionSystem final : public SimulationSystem {
public:
    // Where it exploded in this tick.
    Event<std::span<const Vector2>> onBatchedExplosionsDisplayed;

    using SimulationSystem::SimulationSystem;

    // Hurts what lies within one tile around the point.
    void ExplodeTile(Vector2 center, LevelEntity& explodingEntity);

    void SyncedUpdate() override;
    void ResetSystem() override;

private:
    void MakeExplosion();
    void ExplodeEntity(LevelEntity& entity, LevelEntity& explodingEntity);
    void DisplayExplosion(Vector2 center) const;

    // Of this tick, each once.
    std::vector<Vector2> _centerPoints;

    // Stands for every explosion as what triggers and destroys. It never joins the level.
    LevelEntity* _explosion = nullptr;
};

} // namespace warren
