/*
 * Leaves a puddle decal at a wall of ice when it catches fire, by listening to the burnable
 * component of the same entity.
 */
#include "simulation/entities/ground/WallIceComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"

namespace warren {

const Record<WallIceComponent>& WallIceComponent::Settings() {
    static const Record<WallIceComponent> Fields = {
        Component::Settings(),
        {"puddleDecalTemplate", &WallIceComponent::puddleDecalTemplate},
    };
    return Fields;
}

void WallIceComponent::OnCreate() {
    entity->burnableComponent->onIsAffectedChanged.AddForever([this](bool isBurning, LevelEntity&) {
        // The event also fires when the burning ends, which must not leave a second puddle.
        if (isBurning)
            Cues::Tell(Cue::Kind::Decal, *entity, puddleDecalTemplate);
    });
}

} // namespace warren
