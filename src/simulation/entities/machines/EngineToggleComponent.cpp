/*
 * Splits toggles by their source: one from the engine itself runs the inherited toggle, then the
 * engine's own switch, then the animation.
 */
#include "simulation/entities/machines/EngineToggleComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"

namespace warren {

void EngineToggleComponent::OnUnpooled() {
    ToggleComponent::OnUnpooled();
    isOn = false;
}

void EngineToggleComponent::ToggleByEntity(LevelEntity* toggler) {
    ToggleEngineComponent& engine = *entity->toggleEngineComponent;
    // A toggle from elsewhere flips only whether the engine runs, and leaves before the switch is
    // reached.
    if (toggler != entity) {
        engine.SetEngineEnabled(!engine.EngineEnabled(), false);
        return;
    }
    ToggleComponent::ToggleByEntity(toggler);
    entity->switchComponent->SwitchByEntity(entity);
    if (isOn)
        engine.AnimateOn("on");
    else
        engine.AnimateOff("off");
}

} // namespace warren
