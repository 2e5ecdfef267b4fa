/*
 * Makes flatness configurable through the isFlat setting and answers queries about it.
 */
#include "simulation/entities/ground/FlatnessComponent.h"

#include "engine/Record.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

const Record<FlatnessComponent>& FlatnessComponent::Settings() {
    static const Record<FlatnessComponent> Fields = {
        Component::Settings(),
        {"isFlat", &FlatnessComponent::isFlat},
    };
    return Fields;
}

namespace FlatnessComponentExtensions {

// Null and an entity without a flatness component both count as not flat.
bool IsFlat(const LevelEntity* entity) {
    return entity && entity->flatnessComponent && entity->flatnessComponent->isFlat;
}

} // namespace FlatnessComponentExtensions

} // namespace warren
