#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>
#include <vector>

namespace warren {

// Arguments: the new state, and the entity that caused the toggle, which may be null.
using ToggleEntityEvent = Event<bool, LevelEntity*>;

// A state that switches turn on and off. Use ToggleSystem to request a toggle: two requests in
// the same tick cancel out.
class ToggleComponent : public EntityComponent, public IStateHashable, public IStartFeatureOption {
public:
    bool isOn = false;

    // In the order in which they were linked.
    std::vector<LevelEntity*> linkedSwitches;

    std::string toggleOnSound;
    std::string toggleOffSound;
    ToggleEntityEvent onToggleChanged;
    Event<bool> onStartOnChanged; // raised only in the builder, after onToggleChanged

    static const Record<ToggleComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.toggleComponent, this); }
    void OnPool() override;
    void OnUnpooled() override;

    virtual bool ShouldToggleByEntity(const LevelEntity&) const { return true; }
    virtual void ToggleByEntity(LevelEntity* toggler);

    bool IsLinkedToSwitch() const { return !linkedSwitches.empty(); }
    void LinkToSwitch(LevelEntity& switchEntity);

    // Removes the link from the switch to this entity, but not the switch from `linkedSwitches`.
    virtual void UnlinkFromSwitch(LevelEntity& switchEntity);
    void UnlinkFromSwitches();

    void OnStartFeatureUpdated() override;

    int32_t StateHash() const override { return isOn; }
    std::string StateDescription() const override;

protected:
    // Applies the new state to the entity.
    virtual void DidToggleByEntity(LevelEntity* toggler);
};

} // namespace warren
