/*
 * Holds the on/off state of a machine and announces its changes. Switches change it through
 * ToggleByEntity, an edited start state through OnStartFeatureUpdated, and both lead to
 * DidToggleByEntity, which subclasses override to react.
 */
#include "simulation/entities/machines/ToggleComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/LinkableComponent.h"

#include <algorithm>

namespace warren {

const Record<ToggleComponent>& ToggleComponent::Settings() {
    static const Record<ToggleComponent> Fields = {
        Component::Settings(),
        {"toggleOnSound", &ToggleComponent::toggleOnSound},
        {"toggleOffSound", &ToggleComponent::toggleOffSound},
    };
    return Fields;
}

void ToggleComponent::OnPool() {
    linkedSwitches.clear();
}

void ToggleComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
    // Takes over the start state silently: no sound, no hook and no event.
    isOn = entity->StartsOn();
}

void ToggleComponent::ToggleByEntity(LevelEntity* toggler) {
    isOn = !isOn;
    Cues::PlaySound(*entity, isOn ? toggleOnSound : toggleOffSound);
    // Runs after isOn has changed, because overrides read the new state from it.
    DidToggleByEntity(toggler);
}

void ToggleComponent::DidToggleByEntity(LevelEntity* toggler) {
    entity->ToggleScriptedMovement();
    onToggleChanged.Raise(isOn, toggler);
}

void ToggleComponent::OnStartFeatureUpdated() {
    if (isOn == entity->StartsOn())
        return;
    isOn = entity->StartsOn();
    // No entity caused this change, so overrides and listeners of onToggleChanged must accept a
    // null toggler.
    DidToggleByEntity(nullptr);
    onStartOnChanged.Raise(isOn);
}

void ToggleComponent::LinkToSwitch(LevelEntity& switchEntity) {
    // Linking the same switch twice keeps a single entry.
    if (std::ranges::find(linkedSwitches, &switchEntity) == linkedSwitches.end())
        linkedSwitches.push_back(&switchEntity);
}

void ToggleComponent::UnlinkFromSwitch(LevelEntity& switchEntity) {
    // The link is removed through the switch's LinkableComponent; this method doesn't touch
    // linkedSwitches itself.
    if (switchEntity.linkableComponent)
        switchEntity.linkableComponent->UnlinkEntity(*entity);
}

void ToggleComponent::UnlinkFromSwitches() {
    for (LevelEntity* switchEntity : linkedSwitches)
        UnlinkFromSwitch(*switchEntity);
}

std::string ToggleComponent::StateDescription() const {
    return isOn ? "isOn: True" : "isOn: False";
}

} // namespace warren
