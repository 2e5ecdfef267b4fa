#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>
#include <vector>

namespace warren {

// Of the new state and whoever toggled, who may be missing.
using ToggleEntityEvent = Event<bool, LevelEntity*>;

// A state that switches turn on and off. Requests go through the ToggleSystem, which lets two of one tick cancel.
class ToggleComponent : public EntityComponent, public IStateHashable, public IStartFeatureOption {
public:
    bool isOn = false;

    // In the order in which they were linked.
    std::vector<LevelEntity*> linkedSwitches;

    std::string toggleOnSound;
    std::string toggleOffSound;
    ToggleEntityEvent onToggleChanged;
    Event<bool> onStartOnChanged; // in the builder, after onToggleChanged

    static const Record<ToggleComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.toggleComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;

    virtual bool ShouldToggleByEntity(const LevelEntity&) const { return true; }
    virtual void ToggleByEntity(LevelEntity* toggler);

    bool IsLinkedToSwitch() const { return !linkedSwitches.empty(); }
    void LinkToSwitch(LevelEntity& switchEntity);

    // The switch forgets this entity, which still remembers the switch.
    virtual void UnlinkFromSwitch(LevelEntity& switchEntity);
    void UnlinkFromSwitches();

    void OnStartFeatureUpdated() override;

    int32_t StateHash() const override { return isOn; }
    std::string StateDescription() const override;

protected:
    // What the new state does to the entity.
    virtual void DidToggleByEntity(LevelEntity* toggler);
};

} // namespace warren
