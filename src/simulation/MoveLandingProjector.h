#pragma once

#include "simulation/entities/movement/MoveOperation.h"

#include <optional>
#include <vector>

namespace warren {

class LevelEnvironment;

// Predicts on which ground a step ends, and where that ground will be by then, because it may move. All times
// are in time-scaled ticks.
class MoveLandingProjector {
public:
    explicit MoveLandingProjector(LevelEnvironment& level) : _environment(level) {}

    // Returns the landing that is stored in the step, or predicts one without storing it.
    MoveLanding ProjectedLandingForMoveOperation(const MoveOperation& operation) const;

    // Repeats the prediction for a step that would end off the ground: ground may have moved
    // there since the step began.
    void ProjectAgainIfOffGround(MoveOperation& operation) const;

    // Returns a landing on ground that is at the position now or arrives there in time. If there is no such ground, the
    // landing is off the ground.
    MoveLanding MoveLandingForEntity(const LevelEntity& entity, Vector2 position, float ticksFromNow) const;

    // Null if there is no ground except the ignored entity.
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
