#pragma once

#include "engine/Rect.h"
#include "simulation/SimulationSystem.h"

#include <vector>

namespace warren {

class LevelEntity;

// Explosions hurt at once, so that chains of them complete within a tick, and show once a tick for each place.
class ExplosionSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void ExplodeRect(const Rect& rect, LevelEntity& explodingEntity);

    void SyncedUpdate() override;
    void ResetSystem() override;

private:
    void ExplodeEntitiesInRect(const Rect& rect, LevelEntity& explodingEntity);

    // In the order of the explosions.
    std::vector<Vector2> _centerPoints;

    // Stands for every explosion as what triggers and destroys. It never joins the level.
    LevelEntity* _explosion = nullptr;
};

} // namespace warren
