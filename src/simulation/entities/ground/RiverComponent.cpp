/*
 * Sets the time a river takes to cross one tile from the speed of its tile object, and keeps its
 * idle sound looping while the entity is out of the pool.
 */
#include "simulation/entities/ground/RiverComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

const Record<RiverComponent>& RiverComponent::Settings() {
    static const Record<RiverComponent> Fields = {
        Component::Settings(),
        {"idleSound", &RiverComponent::idleSound},
    };
    return Fields;
}

void RiverComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    PositionalMovement flow;
    flow.speed = entity->tileObject->Speed();
    // A speed with a duration of 0 is replaced by 1.
    if (!flow.TickDuration())
        flow.speed = 1;
    moveDurationInTimeScaledTicks = flow.TickDuration();
    Cues::Tell(Cue::Kind::LoopingSound, *entity, idleSound);
}

void RiverComponent::OnPool() {
    Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, idleSound);
}

} // namespace warren
