#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/entities/LevelEntity.h"

#include <string>

namespace warren {

struct MoveOperation;

// One of two holes that are linked: what moves into one goes on out of the other. The way through is the movement
// component's work, and the movement system keeps both closed to others meanwhile.
class HoleComponent : public EntityComponent {
public:
    std::string inSound;
    std::string outSound;
    std::string inParticlesTemplate;
    std::string outParticlesTemplate;
    Vector2 entityDisplayOffset; // of who is on its ground, in tiles; only seen

    LevelEntityEvent onEntityEntered;

    static const Record<HoleComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.holeComponent, this); }
    void OnUnpooled() override;
    void OnPool() override;

    bool IsEnteringHole(const MoveOperation& operation) const;
    bool IsExitingHole(const MoveOperation& operation) const;

private:
    void MoveOperationWillStart(MoveOperation& operation) const;
    void MoveOperationDidStart(const MoveOperation& operation) const;

    Subscription _willStart;
    Subscription _didStart;
    Subscription _willComplete;
};

namespace HoleExtensions {

// The hole on a ground; null when there is none.
LevelEntity* GetHoleEntity(const LevelEntity* ground);

} // namespace HoleExtensions

} // namespace warren
