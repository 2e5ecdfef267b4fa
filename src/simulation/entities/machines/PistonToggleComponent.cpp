/*
 * Turns the toggle state into strokes of the piston, and passes changes of its start feature on to
 * the paddle.
 */
#include "simulation/entities/machines/PistonToggleComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/PistonComponent.h"

namespace warren {

void PistonToggleComponent::OnStartFeatureUpdated() {
    ToggleComponent::OnStartFeatureUpdated();
    entity->pistonComponent->UpdatePaddleTileObject();
}

void PistonToggleComponent::DidToggleByEntity(LevelEntity* toggler) {
    ToggleComponent::DidToggleByEntity(toggler);
    PistonComponent& piston = *entity->pistonComponent;
    // In mid-stroke the piston is neither extended nor retracted, so a toggle can turn it round
    // halfway.
    if (isOn && !piston.IsExtended())
        piston.Push();
    else if (!isOn && !piston.IsRetracted())
        piston.Retract();
}

} // namespace warren
