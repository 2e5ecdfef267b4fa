#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/entities/LevelEntity.h"

#include <string>

namespace warren {

struct MoveOperation;

// One of two linked holes: an entity that moves into one comes out of the other. MovementComponent moves the entity
// through. During that time, MovementSystem locks both holes for other entities.
class HoleComponent : public EntityComponent {
public:
    std::string inSound;
    std::string outSound;
    std::string inParticlesTemplate;
    std::string outParticlesTemplate;
    Vector2 entityDisplayOffset; // entities on this tile are drawn this far from their position, in tiles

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

// The hole on this ground, or null.
LevelEntity* GetHoleEntity(const LevelEntity* ground);

} // namespace HoleExtensions

} // namespace warren
