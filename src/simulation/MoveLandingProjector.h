#pragma once

#include "simulation/entities/movement/MoveOperation.h"

#include <optional>
#include <vector>

namespace warren {

class LevelEnvironment;

// Foretells on which ground a step ends and where that will be then, for ground may move meanwhile. All times are in
// time-scaled ticks.
class MoveLandingProjector {
public:
    explicit MoveLandingProjector(LevelEnvironment& level) : _environment(level) {}

    // What the step already has, or a new answer, which is not stored in it.
    MoveLanding ProjectedLandingForMoveOperation(const MoveOperation& operation) const;

    // Ground may have come under a jump off the edge since it began.
    void ProjectAgainIfOffGround(MoveOperation& operation) const;

    // On ground that is there or arrives there in time, or else off the ground.
    MoveLanding MoveLandingForEntity(const LevelEntity& entity, Vector2 position, float ticksFromNow) const;

    // Null when there is none but the ignored entity.
    LevelEntity* GroundEntityAtPosition(Vector2 position, const LevelEntity* ignoredEntity) const;

    Vector2 FutureGroundPosition(const LevelEntity& ground, float ticksFromNow) const;

private:
    std::optional<MoveLanding> LinkedLandingForEntity(const LevelEntity& entity, Direction direction,
                                                      float ticksFromNow) const;
    template<class Test> LevelEntity* FirstNearby(float radius, Vector2 position, Test test) const;
    LevelEntity* ArrivingGroundEntity(const LevelEntity& mover, Vector2 position, float ticksFromNow) const;

    LevelEnvironment& _environment;
    mutable std::vector<LevelEntity*> _nearby;
};

} // namespace warren
