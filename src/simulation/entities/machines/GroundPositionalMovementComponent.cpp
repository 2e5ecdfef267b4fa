#include "simulation/entities/machines/GroundPositionalMovementComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/LinkableComponent.h"

#include <utility>

namespace warren {

namespace {

// Calls visit(movement) for every other ground of the group.
template<class Visit> void ForEachLinkedMovement(const LevelEntity& entity, const Visit& visit) {
    if (!entity.linkableComponent)
        return;
    for (const LevelEntity* linked : entity.linkableComponent->LinkedEntities()) {
        if (linked->positionalMovementComponent)
            visit(*linked->positionalMovementComponent);
    }
}

} // namespace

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

// Each ground tells all others, of which those that have already heard it ignore it.
void GroundPositionalMovementComponent::PositionalMovementComponentDidBeginMoving() {
    if (!std::exchange(_isHeard, true))
        Cues::Tell(Cue::Kind::LoopingSound, *entity, movementSound);
    ForEachLinkedMovement(*entity,
                          [](PositionalMovementComponent& linked) { linked.StartMovementTowardsNextWaypoint(); });
}

void GroundPositionalMovementComponent::PositionalMovementComponentDidReverse(Direction reversalDirection) {
    ForEachLinkedMovement(
        *entity, [reversalDirection](PositionalMovementComponent& linked) { linked.Reverse(reversalDirection); });
}

// The group keeps its shape: every ground goes as far from its start as this one.
void GroundPositionalMovementComponent::Pause() {
    const auto end = NearestCoordinate(entity);
    if (!end)
        return;
    Pause(*end);
    const Coordinate way = *end - entity->tileObject->startCoordinate;
    ForEachLinkedMovement(*entity, [way](PositionalMovementComponent& linked) {
        linked.Pause(linked.entity->tileObject->startCoordinate + way);
    });
}

void GroundPositionalMovementComponent::PositionalMovementComponentDidPause() {
    StopSound();
}

void GroundPositionalMovementComponent::StopSound() {
    if (std::exchange(_isHeard, false))
        Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, movementSound);
}

} // namespace warren
