#include "simulation/entities/machines/GroundPositionalMovementComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/items/LinkableComponent.h"

#include <utility>

namespace warren {

const Record<GroundPositionalMovementComponent>& GroundPositionalMovementComponent::Settings() {
    static const Record<GroundPositionalMovementComponent> Fields = {
        Component::Settings(),
        {"movementSound", &GroundPositionalMovementComponent::movementSound},
    };
    return Fields;
}

void GroundPositionalMovementComponent::OnPool() {
    PositionalMovementComponent::OnPool();
    StopSound();
}

// Calls visit(movement) for every other ground of the group. `_isLed` keeps those grounds from calling the whole group
// in turn, which would be slow in large groups.
template<class Visit> void GroundPositionalMovementComponent::LeadGroup(const Visit& visit) {
    if (_isLed || !entity->linkableComponent)
        return;
    for (const LevelEntity* linked : entity->linkableComponent->LinkedEntities()) {
        auto* movement = dynamic_cast<GroundPositionalMovementComponent*>(linked->positionalMovementComponent);
        if (!movement)
            continue;
        movement->_isLed = true;
        visit(*movement);
        movement->_isLed = false;
    }
}

void GroundPositionalMovementComponent::PositionalMovementComponentDidBeginMoving() {
    StartSound();
    LeadGroup([](PositionalMovementComponent& linked) { linked.StartMovementTowardsNextWaypoint(); });
}

// Restarts the movement sound. Stops it if the ground has no room to move, and so turns back again and again.
void GroundPositionalMovementComponent::PositionalMovementComponentDidReverse(Direction reversalDirection) {
    if (entity->collisionComponent->IsNewBump())
        StartSound();
    else
        StopSound();
    LeadGroup([reversalDirection](PositionalMovementComponent& linked) { linked.Reverse(reversalDirection); });
}

// All grounds of the group stop equally far from their starts, so that the group keeps its shape.
void GroundPositionalMovementComponent::Pause() {
    const auto end = NearestCoordinate(entity);
    if (!end)
        return;
    Pause(*end);
    const Coordinate way = *end - entity->tileObject->startCoordinate;
    LeadGroup(
        [way](PositionalMovementComponent& linked) { linked.Pause(linked.entity->tileObject->startCoordinate + way); });
}

void GroundPositionalMovementComponent::PositionalMovementComponentDidPause() {
    StopSound();
}

void GroundPositionalMovementComponent::StartSound() {
    if (!std::exchange(_isHeard, true))
        Cues::Tell(Cue::Kind::LoopingSound, *entity, movementSound);
}

void GroundPositionalMovementComponent::StopSound() {
    if (std::exchange(_isHeard, false))
        Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, movementSound);
}

} // namespace warren
